import { startTransition, useEffect, useState } from 'react';
import type { OfflineLayer } from '../offlineTypes.ts';
import { CLOSED_VAULT, type VaultReading, watchVault } from '../vault/watchVault.ts';
import { useOfflineLayer } from './useOfflineLayer.ts';

/**
 * What `read` gives of the open vault, kept current. `read` has to be the same function at every call. With a viewer
 * given, another user's vault counts as closed.
 */
export function useVaultReading<Value>(
  read: (layer: OfflineLayer) => Promise<Value>,
  viewerId?: string,
): VaultReading<Value> {
  const layer = useOfflineLayer();
  const [reading, setReading] = useState<VaultReading<Value>>(CLOSED_VAULT);
  useEffect(() => {
    const show = (next: VaultReading<Value>) => {
      // Counters and lists may come a moment after the tick that changed them. A vault that closes doesn't wait.
      if (next.userId === '') setReading(next);
      else startTransition(() => setReading(next));
    };
    return watchVault(layer, () => read(layer), show).stop;
  }, [layer, read]);
  return viewerId !== undefined && reading.userId !== viewerId ? CLOSED_VAULT : reading;
}
