import { useEffect, useState } from 'react';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import type { OfflineLayer } from '../../offline/offlineTypes.ts';
import { readLastUserId } from './lastOwner.ts';

/** Whether the last session has ended without anybody signing out, in this window or in another one. */
export function useSessionLoss(): boolean {
  const offlineLayer = useOfflineLayer();
  const [isLost, setIsLost] = useState(false);
  useEffect(() => {
    let isShown = true;
    findSessionLoss(offlineLayer).then(
      (found) => isShown && setIsLost(found),
      () => undefined, // A device that can't tell lets nobody sign in either, and the form says why.
    );
    return () => {
      isShown = false;
    };
  }, [offlineLayer]);
  return isLost;
}

/** A sign-out is noted on the device until its user signs in again. */
async function findSessionLoss(layer: OfflineLayer): Promise<boolean> {
  const userId = readLastUserId() ?? (await layer.readDeviceSession())?.userId;
  return userId !== undefined && !(await layer.hasDeviceLogout(userId));
}
