import type { QueuedOperation, ServerResult } from '../offlineTypes.ts';

export type PhotoDeliveryState =
  | 'DRIVE_CONFIRMED'
  | 'SYNCED'
  | 'UPLOAD_IN_PROGRESS'
  | 'LOCAL_PENDING'
  | 'RETRY_REQUIRED'
  | 'FAILED_PERMANENT';

export function classifyPhotoDelivery({
  syncStatus,
  serverResult,
}: Pick<QueuedOperation, 'syncStatus' | 'serverResult'>): PhotoDeliveryState {
  switch (syncStatus) {
    case 'SYNCED':
      return serverResult?.deliveryStatus === 'DRIVE_CONFIRMED' ? 'DRIVE_CONFIRMED' : 'SYNCED';
    case 'SYNCING':
      return 'UPLOAD_IN_PROGRESS';
    case 'PENDING':
      return 'LOCAL_PENDING';
    case 'RETRYABLE_ERROR':
      return 'RETRY_REQUIRED';
    default:
      return 'FAILED_PERMANENT';
  }
}

const CONFIRMED: readonly unknown[] = [undefined, null, 'DRIVE_CONFIRMED', 'SYNCED'];

/** Whether the photo has reached its final storage, so that the device may delete the image. */
export function isPhotoDeliveryConfirmed(result: ServerResult | undefined, operationId: string): boolean {
  if (!result?.applied || result.photoId !== operationId) return false;
  return CONFIRMED.includes(result.deliveryStatus);
}
