import { useEffect, useState } from 'react';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import type { OfflineLayer } from '../../offline/offlineTypes.ts';
import { readLastUserId } from './lastOwner.ts';

/** Whether the last session in this window or another one has ended without a sign-out by the user. */
export function useSessionLoss(): boolean {
  const offlineLayer = useOfflineLayer();
  const [isLost, setIsLost] = useState(false);
  useEffect(() => {
    let isShown = true;
    findSessionLoss(offlineLayer).then(
      (found) => isShown && setIsLost(found),
      () => undefined, // If the device's storage can't be read, signing in fails as well, and the form shows why.
    );
    return () => {
      isShown = false;
    };
  }, [offlineLayer]);
  return isLost;
}

/** The device keeps the record of a sign-out until the same user signs in again. */
async function findSessionLoss(layer: OfflineLayer): Promise<boolean> {
  const userId = readLastUserId() ?? (await layer.readDeviceSession())?.userId;
  return userId !== undefined && !(await layer.hasDeviceLogout(userId));
}
