import { useEffect } from 'react';
import type { User } from '../../core/contracts/accounts.ts';
import { listenTo } from '../../core/platform/listenTo.ts';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { useLayerState } from '../../offline/hooks/useLayerState.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import type { OfflineLayer } from '../../offline/offlineTypes.ts';
import { summarizeQueue } from '../../offline/queue/summarizeQueue.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { DeviceFacts } from './DeviceFacts.tsx';
import { DeviceLinks } from './DeviceLinks.tsx';
import { DeviceScreen, isDeviceFolded } from './DeviceScreen.tsx';
import { FieldMessages } from './FieldMessages.tsx';
import './fieldWork.css';
import { type FieldRoute, ObjectPages } from './ObjectPages.tsx';
import { isPassing } from './SyncErrorNote.tsx';
import { UnlockPanel } from './UnlockPanel.tsx';
import { useFieldActions } from './useFieldActions.ts';
import { useFieldAddress } from './useFieldAddress.ts';
import { useFieldDevice } from './useFieldDevice.ts';

interface Props {
  /** The viewer. If absent, the data of the open vault is shown, whoever owns it. */
  readonly user?: User;
  /** The page to show, of an object, cable or splice. If absent, the device screen is shown. */
  readonly route?: FieldRoute;
}

/** The field-work view of the device's data. Every entry is first stored on the device and delivered later. */
export function OfflineFieldWorkspace({ user, route }: Props) {
  const { t } = useTexts();
  const layer = useOfflineLayer();
  const device = useFieldDevice(user?.id);
  const actions = useFieldActions(device.showNow);
  const address = useFieldAddress();
  const syncError = useLayerState((current) => current.getSyncState().error);
  useEffect(() => layer.startSyncScheduler(), [layer]);
  useEffect(() => lockOnLeave(layer), [layer]);

  const { identity, errorCode } = device;
  const isAtObject = Boolean(route ?? address.objectId ?? address.cableId ?? address.assignmentId);
  const isDevicePage = !route && !isDeviceFolded(address);
  // Errors that pass by themselves are only shown further down the page, as are all errors on an object's page.
  const dueSyncError = route || !syncError || isPassing(syncError) ? null : syncError;
  const open = identity && { identity, device, actions };
  return (
    <>
      {isDevicePage && (
        <PageHeader title={t('offlineNav.storage')} actions={<DeviceLinks identity={identity} />} />
      )}
      <FieldMessages
        result={actions.result}
        errorCode={errorCode ?? dueSyncError}
        isAtObject={isAtObject}
        isPassing={route !== undefined}
        isDelivered={summarizeQueue(device.operations).pending === 0}
      />
      {!open && <UnlockPanel {...actions} />}
      {open && route && <ObjectPages {...open} route={route} role={user?.role ?? open.identity.role} />}
      {open && !route && <DeviceScreen {...open} address={address} />}
      {isDevicePage && !open && <DeviceFacts />}
    </>
  );
}

/** Locks a vault in the legacy format when the user leaves the page. */
function lockOnLeave(layer: OfflineLayer): () => void {
  return listenTo(window, ['pagehide'], () => {
    if (!layer.isVaultOpen()) layer.lockVault();
  });
}
