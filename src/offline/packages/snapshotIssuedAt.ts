import type { OfflinePackage, WorkPackage } from '../../core/contracts/offlinePackage.ts';
import { indexPackage } from './indexPackage.ts';

/** When the server issued the package's data about a record: an object, direction, splice, cable or cable end. */
export function snapshotIssuedAt(
  offlinePackage: OfflinePackage,
  record: { readonly objectId: string },
): string;
export function snapshotIssuedAt(
  workPackage: WorkPackage,
  record: { readonly objectId: string },
): string | undefined;
export function snapshotIssuedAt(workPackage: WorkPackage, { objectId }: { readonly objectId: string }) {
  const { objects, snapshots, cables } = workPackage;
  const index = indexPackage(workPackage);
  // A splice belongs to an object, whose snapshot has the object's id.
  const owner = index.snapshots.has(objectId) ? objectId : first(objects, index.objects.get(objectId))?.id;
  const holder =
    first(snapshots, owner === undefined ? undefined : index.snapshots.get(owner)) ??
    first(cables, index.cables.get(objectId));
  return holder?.issuedAt ?? workPackage.issuedAt;
}

function first<Holder>(
  holders: readonly Holder[],
  positions: readonly number[] | undefined,
): Holder | undefined {
  return positions?.[0] === undefined ? undefined : holders[positions[0]];
}
