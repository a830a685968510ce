import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { fetchAuthSession } from '../core/api/fetchAuthSession.ts';
import { queryKeys } from '../core/api/queryKeys.ts';
import { useIsOnline } from '../core/platform/useIsOnline.ts';
import { GatedButton } from '../core/ui/GatedButton.tsx';
import { useOfflineLayer } from '../offline/hooks/useOfflineLayer.ts';
import { VaultMigrationForm } from '../offline/ui/VaultMigrationForm.tsx';
import { useTexts } from '../translations/useTexts.ts';
import { PhotoErrorMessage } from './PhotoErrorMessage.tsx';

interface Props {
  readonly userId: string;
  readonly onReady?: () => void;
}

/** Sets up or migrates the user's vault. Photos are stored there first, so none can be taken without it. */
export function PhotoVaultGate({ userId, onReady = () => {} }: Props) {
  const layer = useOfflineLayer();
  const { data: hasOldVault, error } = useQuery({
    queryKey: queryKeys.photoVaultGate(userId),
    queryFn: async () =>
      (await layer.listAccounts()).some((account) => account.userId === userId && account.format === 1),
    networkMode: 'always',
  });
  if (hasOldVault === undefined) return <PhotoErrorMessage error={error} />;
  return hasOldVault ? (
    <VaultMigrationForm userId={userId} onDone={onReady} />
  ) : (
    <VaultSetup userId={userId} onReady={onReady} />
  );
}

function VaultSetup({ userId, onReady }: Required<Props>) {
  const { t } = useTexts();
  const layer = useOfflineLayer();
  const isOnline = useIsOnline();
  const [isBusy, setIsBusy] = useState(false);
  const [error, setError] = useState<unknown>();

  async function setUp() {
    setIsBusy(true);
    setError(undefined);
    try {
      const { user } = await fetchAuthSession();
      if (user.id !== userId) throw new Error('OFFLINE_ACCOUNT_MISMATCH');
      await layer.createDeviceVault(user);
      onReady();
    } catch (failure) {
      setError(failure);
    } finally {
      setIsBusy(false);
    }
  }

  return (
    <div className="photo-gate">
      <p>{t('deviceOffline.notReady')}</p>
      <PhotoErrorMessage error={error} />
      <div className="actions">
        <GatedButton
          disabledReason={!isOnline && t('photos.needsNetwork')}
          isRunning={isBusy}
          onClick={setUp}
        >
          {t('retry')}
        </GatedButton>
      </div>
    </div>
  );
}
