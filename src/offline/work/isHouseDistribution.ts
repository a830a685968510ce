import type { SnapshotData } from '../../core/contracts/offlinePackage.ts';
import type { WorkObject, WorkObjectKind } from '../../core/contracts/work.ts';

/** Whether the object is a closure that supplies houses. Such a closure has no splice plans. */
export function isHouseDistribution(
  object: Pick<WorkObject, 'kind' | 'isHouseDistribution'>,
  snapshot?: Pick<SnapshotData, 'isHouseDistribution'> | null,
): boolean {
  return object.kind === 'Muffe' && Boolean(object.isHouseDistribution || snapshot?.isHouseDistribution);
}

/** The kind under which an object is listed and counted: house distributions are handled like cabinets. */
export function listedKind(
  object: Pick<WorkObject, 'kind' | 'isHouseDistribution'>,
  snapshot?: Pick<SnapshotData, 'isHouseDistribution'> | null,
): WorkObjectKind {
  return isHouseDistribution(object, snapshot) ? 'Kvz' : object.kind;
}
