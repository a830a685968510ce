import type { ReactNode } from 'react';
import type { ServerPhoto } from '../core/contracts/workPhotos.ts';
import { formatDateTime } from '../core/display/formatDateTime.ts';
import { formatMetres } from '../core/display/formatMetres.ts';
import { Modal } from '../core/ui/Modal.tsx';
import { useTexts } from '../translations/useTexts.ts';
import { formatPosition } from './formatPosition.ts';
import { PhotoErrorMessage } from './PhotoErrorMessage.tsx';
import type { PhotoUpload } from './photoUploads.ts';
import { ServerPhotoImage } from './ServerPhotoImage.tsx';
import { useLocalPhoto } from './useLocalPhoto.ts';

interface Props {
  readonly projectId: string;
  readonly photo: ServerPhoto | PhotoUpload;
  readonly onClose: () => void;
}

/** Shows one photo as large as the screen allows, with its time, position and comment. */
export function PhotoViewer({ projectId, photo, onClose }: Props) {
  const { t } = useTexts();
  return (
    <Modal title={t('photos.open')} closeLabel={t('photos.close')} closesOnOutsideTap onClose={onClose}>
      {'wire' in photo ? (
        <QueuedPhoto upload={photo} />
      ) : (
        <PhotoFigure {...photo}>
          <ServerPhotoImage projectId={projectId} photoId={photo.id} size="image" alt={t('photos.title')} />
        </PhotoFigure>
      )}
    </Modal>
  );
}

function QueuedPhoto({ upload }: { readonly upload: PhotoUpload }) {
  const { t } = useTexts();
  const { operationId, payload } = upload.wire;
  const { url, error } = useLocalPhoto(operationId, { mime: payload.mime });
  return (
    <>
      <PhotoErrorMessage error={error} />
      <PhotoFigure {...payload}>{url && <img src={url} alt={t('photos.title')} />}</PhotoFigure>
    </>
  );
}

interface Details extends Pick<ServerPhoto, 'capturedAt' | 'gps' | 'comment'> {
  readonly uploadedAt?: string;
  readonly children?: ReactNode;
}

function PhotoFigure({ capturedAt, uploadedAt, gps, comment, children }: Details) {
  const { t, locale } = useTexts();
  return (
    <figure className="photo-view">
      {children}
      <figcaption>
        <span>{capturedAt ? formatDateTime(capturedAt, locale) : t('photos.captureUnknown')}</span>
        {uploadedAt && <span>{t('photos.uploadDate', { date: formatDateTime(uploadedAt, locale) })}</span>}
        <span>{gps ? describePosition(gps) : t('photos.gpsUnavailable')}</span>
        {comment && <p>{comment}</p>}
      </figcaption>
    </figure>
  );
}

function describePosition(gps: NonNullable<ServerPhoto['gps']>): string {
  const position = formatPosition(gps);
  return gps.accuracy === null ? position : `${position} · GPS ±${formatMetres(Math.round(gps.accuracy))}`;
}
