import { X } from 'lucide-react';
import type { PhotoPolicy } from '../core/contracts/photos.ts';
import { formatDateTime } from '../core/display/formatDateTime.ts';
import { useIsOnline } from '../core/platform/useIsOnline.ts';
import { focusParentOnUnmount } from '../core/ui/focusParentOnUnmount.ts';
import { GatedButton } from '../core/ui/GatedButton.tsx';
import { IconButton } from '../core/ui/IconButton.tsx';
import { classifyPhotoDelivery } from '../offline/sync/photoDelivery.ts';
import { DeliveryBadge } from '../offline/ui/DeliveryBadge.tsx';
import { useTexts } from '../translations/useTexts.ts';
import { LocalPhotoThumb } from './LocalPhotoThumb.tsx';
import { PhotoErrorMessage } from './PhotoErrorMessage.tsx';
import { photoScopeLabel } from './photoScopeLabel.ts';
import type { PhotoUpload } from './photoUploads.ts';

interface Props {
  readonly upload: PhotoUpload;
  readonly policy: PhotoPolicy;
  readonly isBeingRemoved: boolean;
  readonly onOpen: () => void;
  readonly onCancel: () => void;
  readonly onRetry: () => void;
}

const STUCK = ['RETRYABLE_ERROR', 'CONFLICT', 'REJECTED'];

/** A photo that is still on the device, with its delivery state. */
export function LocalPhotoCard({ upload, policy, isBeingRemoved, onOpen, onCancel, onRetry }: Props) {
  const { t, tFirst, locale } = useTexts();
  const isOnline = useIsOnline();
  const { wire, syncStatus, lastError } = upload;
  const { scope, capturedAt, comment, timeSource } = wire.payload;
  const delivery = tFirst([
    `photos.delivery.${classifyPhotoDelivery(upload)}`,
    `offlineField.status.${syncStatus}`,
  ]);
  const canRetry = STUCK.includes(syncStatus) && lastError !== 'OFFLINE_ACCESS_REVOKED';
  return (
    <li ref={focusParentOnUnmount} className="photo-card is-local">
      <LocalPhotoThumb operationId={wire.operationId} onOpen={onOpen} />
      <div>
        <strong>{photoScopeLabel(scope)}</strong>
        <small>{capturedAt ? formatDateTime(capturedAt, locale) : t('photos.captureUnknown')}</small>
        <DeliveryBadge role="status" delivery={canRetry ? 'attention' : 'waiting'}>
          {isBeingRemoved ? t('photos.removing') : delivery}
        </DeliveryBadge>
        {comment && <p>{comment}</p>}
      </div>
      <IconButton icon={X} label={t('photos.cancelUpload')} isRunning={isBeingRemoved} onPress={onCancel} />
      {lastError && (
        <PhotoErrorMessage
          error={new Error(lastError)}
          photo={timeSource === 'GALLERY' ? { source: timeSource, policy, size: wire.payload } : undefined}
        />
      )}
      {canRetry && (
        <div className="actions">
          <GatedButton disabledReason={!isOnline && t('photos.needsNetwork')} onClick={onRetry}>
            {t('retry')}
          </GatedButton>
        </div>
      )}
    </li>
  );
}
