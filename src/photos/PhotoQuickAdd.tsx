import { MessageSquare } from 'lucide-react';
import { useContext } from 'react';
import { DraftStoreContext } from '../editing/forms/DraftStoreContext.ts';
import { LeaveGuardContext } from '../editing/forms/LeaveGuardContext.ts';
import { useTexts } from '../translations/useTexts.ts';
import { PhotoPicker } from './PhotoPicker.tsx';
import './photos.css';
import type { PhotoRequest, PhotoSelection, PhotoTarget, PhotoWork } from './photoRequest.ts';
import { openPhotoDrafts } from './usePhotoDrafts.ts';

type Props = PhotoTarget &
  PhotoWork & {
    /** The name of the work, which tells the buttons of different rows apart for screen readers. */
    readonly label?: string | undefined;
    readonly onComment?: () => void;
  };

/**
 * Buttons beside a piece of work that take a photo of it. The object's `PhotoSection` has to be on the same screen:
 * it receives the picture and opens the form.
 */
export function PhotoQuickAdd({ label, onComment, ...wanted }: Props) {
  const { t } = useTexts();
  const { askBefore } = useContext(LeaveGuardContext);
  const store = useContext(DraftStoreContext);

  function requestPhoto(selection: PhotoSelection) {
    const detail: PhotoRequest = { ...wanted, selection, key: crypto.randomUUID() };
    const isIgnored = window.dispatchEvent(new CustomEvent('nrv:photo-add', { detail, cancelable: true }));
    // The session has ended while the camera was open: the section opens the photo after the next sign-in.
    if (isIgnored) {
      const drafts = openPhotoDrafts(store, wanted.objectId, askBefore);
      drafts.replace({ key: detail.key, work: detail, selection });
    }
  }

  return (
    <fieldset className="checklist-photo-actions" aria-label={label}>
      <PhotoPicker isCompact onPick={requestPhoto} />
      {onComment && (
        <button
          type="button"
          className="icon"
          title={t('addComment')}
          aria-label={t('addComment')}
          onClick={onComment}
        >
          <MessageSquare size={24} aria-hidden />
        </button>
      )}
    </fieldset>
  );
}
