import { type ReactNode, useMemo } from 'react';
import { type OfflineData, OfflineDataContext } from '../hooks/useOfflineData.ts';
import { useRefreshAfterSync } from '../hooks/useRefreshAfterSync.ts';
import { useVaultReading } from '../hooks/useVaultReading.ts';
import type { OfflineLayer } from '../offlineTypes.ts';
import { isExpiredCopy } from '../packages/isExpiredCopy.ts';
import { isUsablePackage } from '../packages/isUsablePackage.ts';
import { listPackages } from '../packages/listPackages.ts';

interface Props {
  /** Without a viewer, no data of the device is provided. */
  readonly viewerId: string | undefined;
  readonly localOnly: boolean;
  readonly children: ReactNode;
}

/** Provides the viewer's packages and queue to all screens below, and refetches server data after each delivery. */
export function OfflineDataProvider({ viewerId = '', localOnly, children }: Props) {
  const { value, hasFailed } = useVaultReading(readFieldWork, viewerId);
  useRefreshAfterSync(localOnly);
  const data = useMemo(() => {
    const known = value === undefined || hasFailed ? NOTHING : value;
    return { localOnly, ready: value !== undefined || hasFailed, ...known };
  }, [localOnly, value, hasFailed]);
  return <OfflineDataContext value={data}>{children}</OfflineDataContext>;
}

type FieldWork = Required<Pick<OfflineData, 'packages' | 'expired' | 'operations'>>;
const NOTHING: FieldWork = { packages: [], expired: [], operations: [] };

async function readFieldWork(layer: OfflineLayer): Promise<FieldWork> {
  const [packages, operations] = await Promise.all([listPackages(layer), layer.listOperations()]);
  return {
    packages: packages.filter((stored) => isUsablePackage(stored)),
    expired: packages
      .filter((stored) => isExpiredCopy(stored))
      .map(({ project, expiresAt }) => ({ project, expiresAt })),
    operations,
  };
}
