import type { CloudDrive, PhotoStorageState } from '../../core/contracts/photoStorage.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { driveTexts } from './driveTexts.ts';
import type { PhotoStorage } from './usePhotoStorage.ts';

interface Props {
  readonly storage: PhotoStorage;
  readonly state: PhotoStorageState;
  /** The one whose settings are shown. */
  readonly drive: CloudDrive;
  readonly isConfigured: boolean;
}

export function StorageActions({ storage, state, drive, isConfigured }: Props) {
  const { t } = useTexts();
  const { startConsent, test, choose, disconnect } = storage;
  const { provider } = state;
  const isConnected = state.status === 'CONNECTED';
  return (
    <div className="actions storage-actions">
      <button
        type="button"
        disabled={!isConfigured || startConsent.isPending}
        onClick={() => startConsent.mutate(drive)}
      >
        {t(driveTexts[drive][isConnected && provider === drive ? 'reconnect' : 'connect'])}
      </button>
      <button type="button" disabled={test.isPending} onClick={() => test.mutate()}>
        {t(test.isPending ? 'loading' : 'photos.storage.testConnection')}
      </button>
      {provider !== 'LOCAL_SERVER' && (
        <button type="button" disabled={choose.isPending} onClick={() => choose.mutate('LOCAL_SERVER')}>
          {t('photos.storage.useLocalServer')}
        </button>
      )}
      {/* The server tells one state for all drives, and refuses one that isn't connected itself. */}
      {provider !== drive && isConnected && (
        <button type="button" disabled={choose.isPending} onClick={() => choose.mutate(drive)}>
          {t(driveTexts[drive].use)}
        </button>
      )}
      {provider !== 'LOCAL_SERVER' && state.status !== 'DISCONNECTED' && (
        <button
          type="button"
          className="danger"
          disabled={disconnect.isPending}
          onClick={() => disconnect.mutate(provider)}
        >
          {t(driveTexts[provider].disconnect)}
        </button>
      )}
    </div>
  );
}
