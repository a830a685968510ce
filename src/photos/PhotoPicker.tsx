import { Camera, Images } from 'lucide-react';
import { type ChangeEvent, useId, useRef, useState } from 'react';
import { isAndroidShell } from '../core/platform/isAndroidShell.ts';
import { takeShellPhoto } from '../core/platform/takeShellPhoto.ts';
import { useDirtyFlag } from '../core/ui/useDirtyFlag.ts';
import { useTexts } from '../translations/useTexts.ts';
import { type PhotoSelection, type PhotoSource, selectPhoto } from './photoRequest.ts';

interface Props {
  readonly onPick: (selection: PhotoSelection) => void;
  /** Hears of a broken camera of the shell; without it the browser's own choice opens instead. */
  readonly onFailure?: (error: unknown) => void;
  readonly disabled?: boolean;
  /** Only icons, for a row beside other things. */
  readonly isCompact?: boolean;
}

/** The two ways to a picture: the camera and the gallery. */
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
  const [isShellBusy, setIsShellBusy] = useState(false);
  // The app comes back to the front before the shell has the picture ready.
  useDirtyFlag(`picking/${useId()}`, isShellBusy);

  async function pick() {
    if (!isAndroidShell()) return fileInput.current?.click();
    setIsShellBusy(true);
    try {
      const file = await takeShellPhoto(source);
      if (file) onPick(selectPhoto(file, source));
      if (file === undefined) fileInput.current?.click();
    } catch (error) {
      if (onFailure) onFailure(error);
      else fileInput.current?.click();
    } finally {
      setIsShellBusy(false);
    }
  }

  function take({ target }: ChangeEvent<HTMLInputElement>) {
    const file = target.files?.[0];
    target.value = ''; // The same file can be picked again.
    if (file) onPick(selectPhoto(file, source));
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
        ref={fileInput}
        type="file"
        accept="image/jpeg,image/png"
        capture={source === 'CAMERA' ? 'environment' : undefined}
        hidden
        aria-label={label}
        onChange={take}
      />
    </>
  );
}
