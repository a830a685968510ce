import { useCallback, useEffect, useRef, useState } from 'react';
import { useLayerState } from '../../offline/hooks/useLayerState.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import type {
  OfflineIdentity,
  OfflineLayer,
  QueuedOperation,
  StoredPackage,
} from '../../offline/offlineTypes.ts';
import { listPackages } from '../../offline/packages/listPackages.ts';
import {
  CLOSED_VAULT,
  type VaultReading,
  type VaultWatch,
  watchVault,
} from '../../offline/vault/watchVault.ts';

/** What the open vault contains, including projects that were deleted or revoked. */
export interface FieldDevice {
  /** Undefined if no vault is open, or if the open one isn't the viewer's. */
  readonly identity?: OfflineIdentity;
  readonly packages: readonly StoredPackage[];
  readonly operations: readonly QueuedOperation[];
  /** Whether packages and queue have been loaded. Until then, an empty list says nothing. */
  readonly isRead: boolean;
  /** Why the last read failed. Packages and queue are then from the last successful one. */
  readonly errorCode?: string;
  /** Resolves when the screen shows what is stored now. */
  readonly showNow: () => Promise<void>;
}

interface Stock {
  readonly packages: readonly StoredPackage[];
  readonly operations: readonly QueuedOperation[];
}
const NOTHING: Stock = { packages: [], operations: [] };

/** Without a viewer, the data of the open vault is returned, whoever owns it. */
export function useFieldDevice(viewerId: string | undefined): FieldDevice {
  const layer = useOfflineLayer();
  const [reading, setReading] = useState<VaultReading<Stock>>(CLOSED_VAULT);
  const watch = useRef<VaultWatch>(undefined);
  useEffect(() => {
    const current = watchVault(layer, () => readStock(layer), setReading);
    watch.current = current;
    return current.stop;
  }, [layer]);
  const showNow = useCallback(async () => await watch.current?.readNow(), []);

  const identity = useLayerState((current) => current.getVaultIdentity());
  const isViewers = identity !== undefined && (viewerId === undefined || identity.id === viewerId);
  const known = useOfflineData();
  if (!isViewers) return { ...NOTHING, isRead: false, showNow };
  // Until the first read has ended, the data of `OfflineDataProvider` is shown, which lacks only unusable packages.
  const hasAnswer = reading.userId === identity.id;
  const { packages, operations } = hasAnswer ? (reading.value ?? NOTHING) : known;
  const isRead = hasAnswer ? reading.value !== undefined : known.ready;
  return { identity, packages, operations, isRead, errorCode: reading.errorCode, showNow };
}

async function readStock(layer: OfflineLayer): Promise<Stock> {
  const [packages, operations] = await Promise.all([listPackages(layer), layer.listOperations()]);
  return { packages, operations };
}
