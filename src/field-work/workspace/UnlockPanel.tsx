import { RotateCw } from 'lucide-react';
import { Link, useLocation } from 'react-router';
import { ApiError } from '../../core/api/ApiError.ts';
import { fetchAuthSession } from '../../core/api/fetchAuthSession.ts';
import { isTransientError } from '../../core/api/isTransientError.ts';
import type { User } from '../../core/contracts/accounts.ts';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import type { OfflineLayer } from '../../offline/offlineTypes.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly isBusy: boolean;
  readonly runFieldAction: (action: () => Promise<unknown>) => Promise<boolean>;
}

/** Replaces the field-work view while the user's vault isn't open. */
export function UnlockPanel({ isBusy, runFieldAction }: Props) {
  const { t } = useTexts();
  const layer = useOfflineLayer();
  const { pathname, search } = useLocation();
  return (
    <section className="panel">
      <p role="status">{t('deviceOffline.notReady')}</p>
      <div className="actions">
        <RunButton
          className="primary"
          isRunning={isBusy}
          onClick={() => void runFieldAction(() => openVault(layer))}
        >
          <RotateCw size={20} aria-hidden />
          {t('retry')}
        </RunButton>
        <Link className="button" to="/login" replace state={pathname + search}>
          {t('login')}
        </Link>
      </div>
    </section>
  );
}

/** A user whom the server refuses, or who has signed out on this device, has to sign in first. */
async function openVault(layer: OfflineLayer): Promise<void> {
  const user = await readServerUser();
  if (!user) {
    await layer.openDeviceVault();
    return;
  }
  if (await layer.hasDeviceLogout(user.id)) throw new ApiError(401, 'OFFLINE_LOGIN_REQUIRED');
  await layer.createDeviceVault(user);
}

/** Undefined if the server is unreachable: the vault is then opened without its confirmation. */
async function readServerUser(): Promise<User | undefined> {
  try {
    return (await fetchAuthSession()).user;
  } catch (error) {
    if (isTransientError(error)) return undefined;
    throw error;
  }
}
