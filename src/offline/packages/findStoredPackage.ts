import type { OfflineData } from '../hooks/useOfflineData.ts';
import type { StoredPackage } from '../offlineTypes.ts';

/** The project's usable package on the device. */
export function findStoredPackage(
  { packages }: Pick<OfflineData, 'packages'>,
  projectId: string | undefined,
): StoredPackage | undefined {
  return packages.find(({ project }) => project.id === projectId);
}
