import { MessageSquare } from 'lucide-react';
import { useTexts } from '../translations/useTexts.ts';
import { PhotoPicker } from './PhotoPicker.tsx';
import './photos.css';
import type { PhotoRequest, PhotoSelection, PhotoTarget, PhotoWork } from './photoRequest.ts';

type Props = PhotoTarget & PhotoWork & { readonly onComment?: () => void };

/**
 * Buttons beside a piece of work that take a photo of it. The object's `PhotoSection` has to be on the same screen:
 * it receives the picture and opens the form.
 */
export function PhotoQuickAdd({ onComment, ...wanted }: Props) {
  const { t } = useTexts();

  function requestPhoto(selection: PhotoSelection) {
    const detail: PhotoRequest = { ...wanted, selection, key: crypto.randomUUID() };
    window.dispatchEvent(new CustomEvent('nrv:photo-add', { detail }));
  }

  return (
    <div className="checklist-photo-actions">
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
    </div>
  );
}
