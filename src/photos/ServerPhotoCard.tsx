import { Trash2 } from 'lucide-react';
import type { ServerPhoto } from '../core/contracts/workPhotos.ts';
import { formatDateTime } from '../core/display/formatDateTime.ts';
import { softHyphens } from '../core/display/softHyphens.ts';
import { focusParentOnUnmount } from '../core/ui/focusParentOnUnmount.ts';
import { IconButton } from '../core/ui/IconButton.tsx';
import { useTexts } from '../translations/useTexts.ts';
import { photoScopeLabel } from './photoScopeLabel.ts';
import { ServerPhotoImage } from './ServerPhotoImage.tsx';

interface Props {
  readonly projectId: string;
  readonly photo: ServerPhoto;
  readonly isBeingRemoved: boolean;
  readonly onOpen: () => void;
  /** Absent if the user can't remove the photo. */
  readonly onRemove?: () => void;
}

/** A photo that the server has received. */
export function ServerPhotoCard({ projectId, photo, isBeingRemoved, onOpen, onRemove }: Props) {
  const { t, locale } = useTexts();
  const time = photo.capturedAt ? formatDateTime(photo.capturedAt, locale) : t('photos.captureUnknown');
  const delivery = t(
    photo.storageProvider === 'GOOGLE_DRIVE' ? 'photos.delivery.DRIVE_CONFIRMED' : 'photos.uploaded',
  );
  return (
    <li ref={focusParentOnUnmount} className="photo-card">
      <button type="button" className="photo-thumb" aria-label={t('photos.open')} onClick={onOpen}>
        <ServerPhotoImage projectId={projectId} photoId={photo.id} size="thumb" alt={t('photos.title')} />
      </button>
      <div>
        <strong>{softHyphens(photoScopeLabel(photo.scope))}</strong>
        {onRemove && (
          <IconButton
            icon={Trash2}
            label={t('photos.remove')}
            isRunning={isBeingRemoved}
            onPress={onRemove}
          />
        )}
        <small>
          {photo.author.name} · {time}
        </small>
        <small role="status">{isBeingRemoved ? t('photos.removing') : delivery}</small>
        {photo.comment && <p>{photo.comment}</p>}
      </div>
    </li>
  );
}
