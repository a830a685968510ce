import type { SnapshotData } from '../core/contracts/offlinePackage.ts';
import type { WorkObject } from '../core/contracts/work.ts';

/** A closure that serves houses: nothing is spliced by plan there. */
export function isHouseDistribution(
  object: Pick<WorkObject, 'kind' | 'isHouseDistribution'>,
  snapshot?: Pick<SnapshotData, 'isHouseDistribution'> | null,
): boolean {
  return object.kind === 'Muffe' && Boolean(object.isHouseDistribution || snapshot?.isHouseDistribution);
}
