import type { OfflinePackage } from '../../core/contracts/offlinePackage.ts';
import type { BundleLayout } from '../../core/contracts/routeTrace.ts';
import type { QueuedOperation } from '../../offline/offlineTypes.ts';

/** What the tubes of a cabinet's cables are for; null when the package doesn't hold the cabinet. */
export function buildBundleLayout(
  _offlinePackage: OfflinePackage | null | undefined,
  _kvzId: string,
  _operations: readonly QueuedOperation[] = [],
): BundleLayout | null {
  return null;
}
