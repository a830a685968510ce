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

/** What the open vault holds, trashed and withdrawn projects included. */
export interface FieldDevice {
  /** None while no vault is open, or another user's than the viewer's. */
  readonly identity?: OfflineIdentity;
  readonly packages: readonly StoredPackage[];
  readonly operations: readonly QueuedOperation[];
  /** Until then neither packages nor operations say anything. */
  readonly isRead: boolean;
  /** Why the last reading failed; the rest is of the last good one. */
  readonly errorCode?: string;
  /** Done when the screen shows what is stored now. */
  readonly showNow: () => Promise<void>;
}

interface Stock {
  readonly packages: readonly StoredPackage[];
  readonly operations: readonly QueuedOperation[];
}
const NOTHING: Stock = { packages: [], operations: [] };

/** Without a viewer, whose vault is open decides what there is to see. */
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
  // Until the first reading has come, the screen's surroundings know most of it.
  const hasAnswer = reading.userId === identity.id;
  const { packages, operations } = hasAnswer ? (reading.value ?? NOTHING) : known;
  const isRead = hasAnswer ? reading.value !== undefined : known.ready;
  return { identity, packages, operations, isRead, errorCode: reading.errorCode, showNow };
}

async function readStock(layer: OfflineLayer): Promise<Stock> {
  const [packages, operations] = await Promise.all([listPackages(layer), layer.listOperations()]);
  return { packages, operations };
}
