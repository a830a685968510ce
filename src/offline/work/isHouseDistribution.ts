import type { SnapshotData } from '../../core/contracts/offlinePackage.ts';
import type { WorkObject, WorkObjectKind } from '../../core/contracts/work.ts';

/** A closure that serves houses: nothing is spliced by plan there. */
export function isHouseDistribution(
  object: Pick<WorkObject, 'kind' | 'isHouseDistribution'>,
  snapshot?: Pick<SnapshotData, 'isHouseDistribution'> | null,
): boolean {
  return object.kind === 'Muffe' && Boolean(object.isHouseDistribution || snapshot?.isHouseDistribution);
}

/** The list that an object stands in, and is counted with: a house distribution is worked like a cabinet. */
export function listedKind(
  object: Pick<WorkObject, 'kind' | 'isHouseDistribution'>,
  snapshot?: Pick<SnapshotData, 'isHouseDistribution'> | null,
): WorkObjectKind {
  return isHouseDistribution(object, snapshot) ? 'Kvz' : object.kind;
}
