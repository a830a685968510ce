import type { OfflineData } from '../hooks/useOfflineData.ts';
import type { StoredPackage } from '../offlineTypes.ts';

/** What the device holds of a project. */
export function findStoredPackage(
  { packages }: Pick<OfflineData, 'packages'>,
  projectId: string | undefined,
): StoredPackage | undefined {
  return packages.find(({ project }) => project.id === projectId);
}
