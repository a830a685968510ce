import { MapPin } from 'lucide-react';
import { type FormEvent, useRef, useState } from 'react';
import { toNotSavedError } from '../core/api/toNotSavedError.ts';
import { canonicalJson } from '../core/contracts/canonicalJson.ts';
import type { PhotoCaption, PhotoPolicy, PhotoScope } from '../core/contracts/photos.ts';
import type { PhotoScopeChoice } from '../core/contracts/workPhotos.ts';
import { ariaDisabledWhile } from '../core/ui/ariaDisabledWhile.ts';
import { RunButton } from '../core/ui/RunButton.tsx';
import { TextArea } from '../core/ui/TextArea.tsx';
import { useReturningFocus } from '../core/ui/useReturningFocus.ts';
import { useDeviceWrite } from '../editing/writing/useDeviceWrite.ts';
import { useOfflineLayer } from '../offline/hooks/useOfflineLayer.ts';
import type { BegunEntry, PreparedPhoto } from '../offline/offlineTypes.ts';
import { useTexts } from '../translations/useTexts.ts';
import { captureGpsFix } from './captureGpsFix.ts';
import type { Draft } from './createPhotoDrafts.ts';
import { describeCapture } from './describeCapture.ts';
import { PhotoErrorMessage } from './PhotoErrorMessage.tsx';
import { PhotoPicker } from './PhotoPicker.tsx';
import { PicturePreview } from './PicturePreview.tsx';
import type { PhotoSelection, PhotoTarget } from './photoRequest.ts';
import { photoScopeLabel } from './photoScopeLabel.ts';
import { processPhoto } from './processPhoto.ts';
import { useCameraTime } from './useCameraTime.ts';
import { usePictureLook } from './usePictureLook.ts';

interface Props extends BegunEntry {
  readonly target: PhotoTarget;
  /** Name of the object, for the caption band. */
  readonly label: string;
  readonly choices: readonly PhotoScopeChoice[];
  /** The subject that is selected first. */
  readonly scope: PhotoScope;
  /**
   * Whether the photo was taken with a button beside a piece of work. The user can't choose another subject then.
   */
  readonly isScopeFixed: boolean;
  readonly draft: Draft;
  readonly onChange: (input: Partial<Draft>) => void;
  readonly policy: PhotoPolicy;
  readonly caption: PhotoCaption;
  readonly isLoadingSettings: boolean;
  /** Calls `store`, which queues the photo, and throws its errors. */
  readonly onSave: (store: () => Promise<unknown>) => Promise<void>;
  readonly onClose: () => void;
}

/** Form for a new photo: picture, subject and comment. Saving adds the photo to the offline queue. */
export function PhotoComposer(props: Props) {
  const { target, label, choices, isScopeFixed, policy, caption } = props;
  const { selection, comment = '', subjects, position, wantsCaption = true, isSaving = false } = props.draft;
  const { t, language } = useTexts();
  const layer = useOfflineLayer();
  const runDeviceWrite = useDeviceWrite();
  const { objectId } = target;
  const scope = subjects?.[objectId] ?? props.scope;
  const [error, setError] = useState<unknown>();
  const form = useRef<HTMLFormElement>(null);
  useReturningFocus(form, isSaving);
  const look = usePictureLook(selection, policy);
  const cameraAt = useCameraTime(selection, policy.inputMaxBytes);

  const isCamera = selection?.source === 'CAMERA';
  const isMeasuring = position === 'measuring';
  const gps = isMeasuring ? null : (position ?? null);
  const isBusy = isSaving || isMeasuring;
  const shot = {
    caption,
    label,
    gps,
    watermark: wantsCaption,
    language,
    unavailableLabel: t('photos.gpsUnavailable'),
    approximateLabel: t('photos.gpsApproximate'),
  };
  const capture = cameraAt ? describeCapture({ ...shot, capturedAt: cameraAt }) : { ...look.exif, lines: [] };
  const isReady = selection && (!isCamera || (cameraAt && !props.isLoadingSettings));
  const lacksPosition = position === null || (gps !== null && capture.gps === null);

  const copyHint = selection?.cameraAt ? 'photos.policy' : 'photos.ownTimePolicy';
  const hint = isCamera ? copyHint : 'photos.originalPolicy';

  /** Also stores the subject, since the draft may be continued on a page that suggests another one. */
  function change(input: Partial<Draft>, chosen = scope) {
    props.onChange({ ...input, subjects: { ...subjects, [objectId]: chosen } });
  }

  function choose(next: PhotoSelection) {
    setError(undefined);
    change({ selection: next, position: undefined });
  }

  async function measure() {
    change({ position: 'measuring' });
    // A failure is no error: the position is optional.
    props.onChange({ position: await captureGpsFix().catch(() => null) });
  }

  async function save(event: FormEvent) {
    event.preventDefault();
    if (isBusy || !isReady) return;
    setError(undefined);
    try {
      await props.onSave(() =>
        runDeviceWrite(async () => {
          const photo = await preparePhoto(selection);
          return layer.enqueueWithLease({ ...photo, begunWith: props.begunWith });
        }),
      );
      void layer.runSync();
    } catch (failure) {
      setError(toNotSavedError(failure));
    }
  }

  /**
   * Returns the same photo again if nothing has changed since the last attempt, so that a retry creates no
   * duplicate.
   */
  async function preparePhoto(picked: PhotoSelection): Promise<PreparedPhoto> {
    const subject = objectId + canonicalJson(scope);
    const content = [subject, picked, comment, wantsCaption, gps, caption.revision];
    const last = props.draft.lastAttempt;
    if (last?.content.every((part, index) => part === content[index])) return last.photo;
    const { file, source } = picked;
    const origin = { source, cameraAt, userId: layer.getVaultUserId() };
    const photo = await processPhoto(file, { ...target, ...shot, ...origin, scope, comment, policy });
    props.onChange({ lastAttempt: { content, photo } });
    return photo;
  }

  return (
    <form ref={form} className="photo-composer" onSubmit={save}>
      {isScopeFixed ? (
        <p className="photo-scope">{photoScopeLabel(scope)}</p>
      ) : (
        <ScopeSelect
          choices={choices}
          scope={scope}
          disabled={isSaving}
          onChange={(next) => change({}, next)}
        />
      )}
      <div className="actions">
        <PhotoPicker disabled={isBusy} onPick={choose} onFailure={setError} />
      </div>
      {selection && <PicturePreview {...look} {...capture} />}
      {isCamera && (
        <RunButton isRunning={isMeasuring} disabled={isSaving} onClick={measure}>
          <MapPin size={20} aria-hidden />
          {t('photos.getGps')}
        </RunButton>
      )}
      {lacksPosition && <small role="status">{t('photos.gpsOptional')}</small>}
      <label>
        {t('photos.comment')}
        <TextArea
          maxLength={1000}
          value={comment}
          disabled={isSaving}
          onChange={({ target: field }) => change({ comment: field.value })}
        />
      </label>
      {isCamera && (
        <label>
          <input
            type="checkbox"
            checked={caption.enabled && wantsCaption}
            disabled={isSaving || !caption.enabled}
            onChange={({ target: field }) => change({ wantsCaption: field.checked })}
          />
          {t('photos.watermark')}
        </label>
      )}
      <small>{t(hint)}</small>
      <footer>
        <PhotoErrorMessage error={error} photo={selection && { source: selection.source, policy }} />
        <div className="actions">
          <button type="button" onClick={props.onClose} {...ariaDisabledWhile(isSaving)}>
            {t('cancel')}
          </button>
          <RunButton
            type="submit"
            className="primary"
            isRunning={isSaving}
            disabled={isMeasuring || !isReady}
          >
            {t(isSaving ? 'photos.saving' : 'photos.saveLocal')}
          </RunButton>
        </div>
      </footer>
    </form>
  );
}

interface ScopeSelectProps {
  readonly choices: readonly PhotoScopeChoice[];
  readonly scope: PhotoScope;
  readonly disabled: boolean;
  readonly onChange: (scope: PhotoScope) => void;
}

function ScopeSelect({ choices, scope, disabled, onChange }: ScopeSelectProps) {
  const { t } = useTexts();

  function choose(key: string) {
    const choice = choices.find((candidate) => canonicalJson(candidate.scope) === key);
    if (choice) onChange(choice.scope);
  }

  return (
    <label>
      {t('photos.work')}
      <select
        value={canonicalJson(scope)}
        disabled={disabled}
        onChange={({ target }) => choose(target.value)}
      >
        {choices.map((choice) => (
          <option key={canonicalJson(choice.scope)} value={canonicalJson(choice.scope)}>
            {photoScopeLabel(choice.scope, choice.caption)}
          </option>
        ))}
      </select>
    </label>
  );
}
