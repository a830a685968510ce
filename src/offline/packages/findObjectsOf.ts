import type { WorkPackage } from '../../core/contracts/offlinePackage.ts';
import type { OperationWire } from '../../core/contracts/operations.ts';
import { cableObjectIds } from './cableObjectIds.ts';
import { indexPackage } from './indexPackage.ts';

/**
 * Ids of the stored objects that show an operation's change: for a cable end, all objects that the cable connects;
 * for a splice, the object that contains it.
 */
export function findObjectsOf(
  workPackage: WorkPackage,
  { objectId }: Pick<OperationWire, 'objectId'>,
): string[] {
  const { objects, snapshots, cables } = workPackage;
  const index = indexPackage(workPackage);
  const holders = [
    ...(index.objects.get(objectId) ?? []).map((position) => objects[position]?.id),
    ...(index.snapshots.get(objectId) ?? []).map((position) => snapshots[position]?.id),
    ...(index.cables.get(objectId) ?? []).flatMap((position) => {
      const cable = cables[position];
      return cable ? cableObjectIds(cable) : [];
    }),
  ];
  const stored = new Set(objects.map(({ id }) => id));
  return [...new Set(holders)].flatMap((id) => (id !== undefined && stored.has(id) ? [id] : []));
}
