import type { WorkPackage } from '../../core/contracts/offlinePackage.ts';
import { findObjectsOf } from './findObjectsOf.ts';

/**
 * Ids of the work objects to request when records have changed: the objects that contain the records, and for a
 * manhole all its closures. An id unknown to the device is requested itself, since it may be a new object.
 */
export function findRecordHolders(workPackage: WorkPackage, recordIds: readonly string[]): string[] {
  const { objects, snapshots } = workPackage;
  const objectIds = new Set(objects.map(({ id }) => id));
  const holders = recordIds.flatMap((recordId) => {
    if (objectIds.has(recordId)) return [recordId];
    const known = [
      ...findObjectsOf(workPackage, { objectId: recordId }),
      ...snapshots.filter(({ data }) => data.schachtId === recordId).map(({ id }) => id),
      ...objects
        .filter(({ assignments = [] }) => assignments.some(({ plan }) => plan?.id === recordId))
        .map(({ id }) => id),
    ];
    return known.length > 0 ? known : [recordId];
  });
  return [...new Set(holders)];
}
