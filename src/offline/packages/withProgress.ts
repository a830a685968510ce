import type { OfflinePackage } from '../../core/contracts/offlinePackage.ts';

/** The server may leave out how far a project is: one that the device then calls unknown. */
export function withProgress<Package extends OfflinePackage>(offlinePackage: Package): Package {
  return offlinePackage.progress ? offlinePackage : { ...offlinePackage, progress: { percent: null } };
}
