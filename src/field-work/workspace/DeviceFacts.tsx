import { useEffect, useState } from 'react';
import { listenTo } from '../../core/platform/listenTo.ts';
import { useIsOnline } from '../../core/platform/useIsOnline.ts';
import { useLayerState } from '../../offline/hooks/useLayerState.ts';
import type { OfflineIdentity } from '../../offline/offlineTypes.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { SyncErrorNote } from './SyncErrorNote.tsx';

/**
 * Shows whose data is on the device, whether network and server are available, whether the application starts
 * offline, and that undelivered work can still be lost.
 */
export function DeviceFacts({ identity }: { readonly identity?: OfflineIdentity }) {
  const { t } = useTexts();
  const isOnline = useIsOnline();
  const hasServer = useLayerState((current) => current.getSyncState().server);
  const isShellReady = useShellReady();
  const state = [
    t(isOnline ? 'offlineField.networkOnline' : 'offlineField.networkOffline'),
    t(hasServer ? 'offlineField.serverOnline' : 'offlineField.serverUnknown'),
    identity?.name,
  ];
  return (
    <>
      <p role="status" className="soft">
        {state.filter(Boolean).join(' · ')}
      </p>
      <SyncErrorNote />
      <p className={isShellReady ? 'soft' : 'work-warning'}>
        {t(isShellReady ? 'offlineField.shellReady' : 'offlineField.shellPending')}
      </p>
      <p className="work-warning">{t('offlineField.storageRisk')}</p>
    </>
  );
}

/** Whether the application itself can start without a network. */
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
