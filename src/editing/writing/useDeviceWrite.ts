import { useCallback } from 'react';
import { lateRecords } from '../../core/api/lateRecords.ts';
import { wait } from '../../core/platform/wait.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import { useIsShown } from './useIsShown.ts';

/**
 * Returns a function that runs a write on the device. If the write fails and its screen has been closed, for example
 * because the vault is locked, a note on the next screen tells the user.
 */
export function useDeviceWrite() {
  const layer = useOfflineLayer();
  const isShown = useIsShown();

  return useCallback(
    async (write: () => Promise<unknown>): Promise<void> => {
      const userId = layer.getVaultUserId();
      const page = window.location.pathname + window.location.search;
      try {
        await write();
      } catch (failure) {
        await wait(0); // A lock closes the screen at the next render.
        if (!isShown.current) lateRecords.add({ userId, found: [], pages: [page] });
        throw failure;
      }
    },
    [layer, isShown],
  );
}
