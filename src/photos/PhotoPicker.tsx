import { Camera, Images } from 'lucide-react';
import { useEffect, useId, useRef, useState } from 'react';
import { isAndroidShell } from '../core/platform/isAndroidShell.ts';
import { takeShellPhoto } from '../core/platform/takeShellPhoto.ts';
import { useDirtyFlag } from '../core/ui/useDirtyFlag.ts';
import { useTexts } from '../translations/useTexts.ts';
import { type PhotoSelection, type PhotoSource, selectPhoto } from './photoRequest.ts';

interface Props {
  readonly onPick: (selection: PhotoSelection) => void;
  /** Called if the Android shell fails to return a picture. If absent, the browser's file dialog opens instead. */
  readonly onFailure?: (error: unknown) => void;
  readonly disabled?: boolean;
  /** Whether to show only icons, to fit into a row. */
  readonly isCompact?: boolean;
}

/** Two buttons: take a picture with the camera, or choose one from the gallery. */
export function PhotoPicker(props: Props) {
  return (
    <>
      <PickerButton {...props} source="CAMERA" />
      <PickerButton {...props} source="GALLERY" />
    </>
  );
}

function PickerButton({
  source,
  onPick,
  onFailure,
  disabled,
  isCompact,
}: Props & { readonly source: PhotoSource }) {
  const { t } = useTexts();
  const fileInput = useRef<HTMLInputElement>(null);
  const label = t(source === 'CAMERA' ? 'photos.camera' : 'photos.gallery');
  const Icon = source === 'CAMERA' ? Camera : Images;
  const [isPicking, setIsPicking] = useState(false);
  // Counts as unsaved input, so that the picture arrives on the page where the user has started: no dialog about an
  // update of the app opens, and the page doesn't change to another object. The app returns to the foreground before the
  // picture is ready.
  useDirtyFlag(`picking/${useId()}`, isPicking);
  // Chrome and Edge only report a cancelled file dialog from version 113 on. Once the user touches the page again, the
  // dialog is closed.
  useEffect(() => {
    if (!isPicking || isAndroidShell()) return;
    const end = () => setIsPicking(false);
    window.addEventListener('pointerdown', end);
    return () => window.removeEventListener('pointerdown', end);
  }, [isPicking]);

  async function pick() {
    setIsPicking(true);
    if (!isAndroidShell()) return fileInput.current?.click();
    try {
      const file = await takeShellPhoto(source);
      if (file) onPick(selectPhoto(file, source));
      if (file === undefined) fileInput.current?.click();
    } catch (error) {
      if (onFailure) onFailure(error);
      else fileInput.current?.click();
    } finally {
      setIsPicking(false);
    }
  }

  function listenTo(input: HTMLInputElement | null) {
    fileInput.current = input;
    if (!input) return;
    // Not React's `onChange`, which ends with the component: the session may end while the camera is open.
    input.onchange = () => {
      const file = input.files?.[0];
      input.value = ''; // Otherwise, picking the same file again would fire no event.
      if (file) onPick(selectPhoto(file, source));
      setIsPicking(false);
    };
    input.oncancel = () => setIsPicking(false);
  }

  return (
    <>
      <button
        type="button"
        className={isCompact ? 'icon' : undefined}
        title={isCompact ? label : undefined}
        disabled={disabled}
        onClick={pick}
      >
        <Icon size={24} aria-hidden />
        {!isCompact && label}
      </button>
      <input
        ref={listenTo}
        type="file"
        accept="image/jpeg,image/png"
        capture={source === 'CAMERA' ? 'environment' : undefined}
        hidden
        aria-label={label}
      />
    </>
  );
}
