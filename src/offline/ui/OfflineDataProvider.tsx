import { type ReactNode, useMemo } from 'react';
import { OfflineDataContext } from '../hooks/useOfflineData.ts';
import { useRefreshAfterSync } from '../hooks/useRefreshAfterSync.ts';
import { useVaultReading } from '../hooks/useVaultReading.ts';
import type { OfflineLayer, QueuedOperation, StoredPackage } from '../offlineTypes.ts';
import { isUsablePackage } from '../packages/isUsablePackage.ts';

interface Props {
  /** The user shown; none sees nothing of the device. */
  readonly viewerId: string | undefined;
  readonly localOnly: boolean;
  readonly children: ReactNode;
}

/** Offers the viewer's packages and queue to every screen below, and keeps the server's answers in step with them. */
export function OfflineDataProvider({ viewerId = '', localOnly, children }: Props) {
  const { value, hasFailed } = useVaultReading(readFieldWork, viewerId);
  useRefreshAfterSync(localOnly);
  const data = useMemo(() => {
    const { packages, operations } = value === undefined || hasFailed ? NOTHING : value;
    return { localOnly, ready: value !== undefined || hasFailed, packages, operations };
  }, [localOnly, value, hasFailed]);
  return <OfflineDataContext value={data}>{children}</OfflineDataContext>;
}

interface FieldWork {
  readonly packages: readonly StoredPackage[];
  readonly operations: readonly QueuedOperation[];
}
const NOTHING: FieldWork = { packages: [], operations: [] };

async function readFieldWork(layer: OfflineLayer): Promise<FieldWork> {
  const [packages, operations] = await Promise.all([
    layer.readVaultRecords('package'),
    layer.listOperations(),
  ]);
  return { packages: packages.filter((stored) => isUsablePackage(stored)), operations };
}
