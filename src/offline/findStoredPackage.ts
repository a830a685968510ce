import type { StoredPackage } from './offlineTypes.ts';
import type { OfflineData } from './useOfflineData.ts';

/** What the device holds of a project. */
export function findStoredPackage(
  { packages }: Pick<OfflineData, 'packages'>,
  projectId: string | undefined,
): StoredPackage | undefined {
  return packages.find(({ project }) => project.id === projectId);
}
