import type { OfflinePackage } from '../../core/contracts/offlinePackage.ts';
import type { WorkIds } from '../object/findOpenWork.ts';

/** Whether the package contains the object, cable or splice that a URL asks for. */
export function isInPackage(stored: OfflinePackage | undefined, ids: WorkIds): boolean {
  if (!stored) return false;
  if (ids.objectId !== undefined) return stored.snapshots.some(({ id }) => id === ids.objectId);
  if (ids.cableId !== undefined) return stored.cables.some(({ id }) => id === ids.cableId);
  return stored.objects.some(({ assignments = [] }) => assignments.some(({ id }) => id === ids.assignmentId));
}
