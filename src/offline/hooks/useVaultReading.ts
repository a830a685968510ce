import { startTransition, useEffect, useState } from 'react';
import type { OfflineLayer } from '../offlineTypes.ts';
import { CLOSED_VAULT, type VaultReading, watchVault } from '../vault/watchVault.ts';
import { useOfflineLayer } from './useOfflineLayer.ts';

/**
 * The result of `read` on the open vault, kept up to date. `read` must be a stable function. With a `viewerId`,
 * another user's vault counts as closed.
 */
export function useVaultReading<Value>(
  read: (layer: OfflineLayer) => Promise<Value>,
  viewerId?: string,
): VaultReading<Value> {
  const layer = useOfflineLayer();
  const [reading, setReading] = useState<VaultReading<Value>>(CLOSED_VAULT);
  useEffect(() => {
    const show = (next: VaultReading<Value>) => {
      // Counters and lists may lag behind the tap that changed them. A closed vault must show immediately.
      if (next.userId === '') setReading(next);
      else startTransition(() => setReading(next));
    };
    return watchVault(layer, () => read(layer), show).stop;
  }, [layer, read]);
  return viewerId !== undefined && reading.userId !== viewerId ? CLOSED_VAULT : reading;
}
