import { compareNames } from '../../core/display/naturalCompare.ts';
import type { StoredPackage, VaultOperations } from '../offlineTypes.ts';

/** Returns the stored packages in the order of the project lists; the vault lists them by their random ids. */
export async function listPackages({
  readVaultRecords,
}: Pick<VaultOperations, 'readVaultRecords'>): Promise<readonly StoredPackage[]> {
  const packages = await readVaultRecords('package');
  return packages.toSorted((a, b) => compareNames(a.project, b.project));
}
