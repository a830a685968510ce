import type { CloudDrive, PhotoStorageState } from '../../core/contracts/photoStorage.ts';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { driveTexts } from './driveTexts.ts';
import type { PhotoStorage } from './usePhotoStorage.ts';

interface Props {
  readonly storage: PhotoStorage;
  readonly state: PhotoStorageState;
  /** The drive whose settings are shown. */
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
      <GatedButton
        isRunning={startConsent.isPending}
        disabledReason={isConfigured ? undefined : t('photos.storage.configIncompleteBadge')}
        onClick={() => startConsent.mutate(drive)}
      >
        {t(driveTexts[drive][isConnected && provider === drive ? 'reconnect' : 'connect'])}
      </GatedButton>
      <RunButton disabled={test.isPending} onClick={() => test.mutate()}>
        {t(test.isPending ? 'loading' : 'photos.storage.testConnection')}
      </RunButton>
      {provider !== 'LOCAL_SERVER' && (
        <RunButton disabled={choose.isPending} onClick={() => choose.mutate('LOCAL_SERVER')}>
          {t('photos.storage.useLocalServer')}
        </RunButton>
      )}
      {/* The status doesn't say which drive is connected. If it isn't this one, the server refuses the choice. */}
      {provider !== drive && isConnected && (
        <RunButton disabled={choose.isPending} onClick={() => choose.mutate(drive)}>
          {t(driveTexts[drive].use)}
        </RunButton>
      )}
      {provider !== 'LOCAL_SERVER' && state.status !== 'DISCONNECTED' && (
        <RunButton
          className="danger"
          disabled={disconnect.isPending}
          onClick={() => disconnect.mutate(provider)}
        >
          {t(driveTexts[provider].disconnect)}
        </RunButton>
      )}
    </div>
  );
}
