import type { CloudDrive } from '../../core/contracts/photoStorage.ts';
import type { TextKey } from '../../translations/translate.ts';

/** The texts that differ between the drives. */
export const driveTexts = {
  GOOGLE_DRIVE: {
    name: 'photos.storage.tabGoogleDrive',
    redirectHint: 'photos.storage.redirectUriHintGoogle',
    connect: 'photos.storage.connectDrive',
    reconnect: 'photos.storage.reconnectDrive',
    use: 'photos.storage.useGoogleDrive',
    disconnect: 'photos.storage.disconnectDrive',
    openConsent: 'photos.storage.openGoogleAuth',
  },
  ONEDRIVE: {
    name: 'photos.storage.tabOneDrive',
    redirectHint: 'photos.storage.redirectUriHintOneDrive',
    connect: 'photos.storage.connectOneDrive',
    reconnect: 'photos.storage.reconnectOneDrive',
    use: 'photos.storage.useOneDrive',
    disconnect: 'photos.storage.disconnectOneDrive',
    openConsent: 'photos.storage.openOneDriveAuth',
  },
} as const satisfies Record<CloudDrive, Record<string, TextKey>>;
