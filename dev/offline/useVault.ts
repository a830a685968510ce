import { useEffect, useState } from 'react';
import type { QueuedOperation, StoredPackage, SyncState } from '../../src/offline/offlineTypes.ts';
import { CLOSED_VAULT, type VaultReading, watchVault } from '../../src/offline/vault/watchVault.ts';
import type { Device } from './openDevice.ts';

export interface VaultContent {
  readonly packages: readonly StoredPackage[];
  readonly operations: readonly QueuedOperation[];
  readonly syncState: SyncState;
}

/** Reads what the device has stored for the current user. */
export function useVault({ layer }: Device): VaultReading<VaultContent> {
  const [reading, setReading] = useState<VaultReading<VaultContent>>(CLOSED_VAULT);
  useEffect(() => {
    const read = async () => ({
      packages: await layer.readVaultRecords('package'),
      operations: await layer.listOperations(),
      syncState: layer.getSyncState(),
    });
    return watchVault(layer, read, setReading).stop;
  }, [layer]);
  return reading;
}
