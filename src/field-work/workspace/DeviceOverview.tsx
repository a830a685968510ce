import { FolderOpen, Lock } from 'lucide-react';
import { useEffect, useState } from 'react';
import { Link } from 'react-router';
import { listenTo } from '../../core/platform/listenTo.ts';
import { useIsOnline } from '../../core/platform/useIsOnline.ts';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { useLayerState } from '../../offline/hooks/useLayerState.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import type { OfflineIdentity } from '../../offline/offlineTypes.ts';
import { useTexts } from '../../translations/useTexts.ts';

/** Whose data is on the device, and whether network, server and application are at hand. */
export function DeviceOverview({ identity }: { readonly identity?: OfflineIdentity }) {
  const { t } = useTexts();
  const layer = useOfflineLayer();
  const isOnline = useIsOnline();
  const hasServer = useLayerState((current) => current.getSyncState().server);
  const isUnderDeviceKey = useLayerState((current) => current.isVaultOpen());
  const isShellReady = useShellReady();
  const state = [
    t(isOnline ? 'offlineField.networkOnline' : 'offlineField.networkOffline'),
    t(hasServer ? 'offlineField.serverOnline' : 'offlineField.serverUnknown'),
    identity?.name,
  ];
  return (
    <>
      <PageHeader
        title={t('offlineNav.storage')}
        actions={
          <>
            <Link className="button" to="/projects">
              <FolderOpen size={20} aria-hidden />
              {t('projects')}
            </Link>
            {identity && !isUnderDeviceKey && (
              <button type="button" onClick={() => layer.lockVault()}>
                <Lock size={20} aria-hidden />
                {t('offlineField.lock')}
              </button>
            )}
          </>
        }
      />
      <p className={isShellReady ? 'soft' : 'work-warning'}>
        {t(isShellReady ? 'offlineField.shellReady' : 'offlineField.shellPending')}
      </p>
      <p role="status">{state.filter(Boolean).join(' · ')}</p>
    </>
  );
}

/** Whether the application itself will start without a network. */
function useShellReady(): boolean {
  const [isReady, setIsReady] = useState(isControlled);
  useEffect(() => {
    const { serviceWorker } = navigator;
    const stopFollowing =
      serviceWorker && listenTo(serviceWorker, ['controllerchange'], () => setIsReady(isControlled()));
    const stopFearing = listenTo(window, ['nrv:offline-shell-error'], () => setIsReady(false));
    return () => {
      stopFollowing?.();
      stopFearing();
    };
  }, []);
  return isReady;
}

function isControlled(): boolean {
  return Boolean(navigator.serviceWorker?.controller);
}
