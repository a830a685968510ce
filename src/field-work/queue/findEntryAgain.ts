import type { PackageCable } from '../../core/contracts/offlinePackage.ts';
import { nameCable } from '../../core/display/nameCable.ts';
import { nameObject } from '../../core/display/nameObject.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import type { QueuedCable, QueuedOperation, StoredPackage } from '../../offline/offlineTypes.ts';
import { findCableOfEnd } from '../../offline/packages/findStoredValues.ts';
import { classifyOperation } from '../../offline/queue/classifyOperation.ts';
import { findCableWork, listCablesBetween } from '../../offline/queue/findCableWork.ts';

interface EntryPlace {
  readonly name: string;
  readonly to: string;
}

/** Where work on a cable that the server has refused is entered again; none for other work, and while it isn't refused. */
export function findEntryAgain(
  operation: QueuedOperation,
  packages: readonly StoredPackage[],
): EntryPlace | undefined {
  const { wire } = operation;
  const { isActiveConflict, isGenuineRejected } = classifyOperation(operation);
  const isRefused = isActiveConflict || isGenuineRejected;
  const stored = packages.find(({ project }) => project.id === wire.projectId);
  if (!isRefused || !stored || stored.deleted || stored.revoked) return undefined;

  const work = operation.cable ?? findCableWork(wire, stored);
  const place = stored.objects.find(({ id }) => id === work?.place?.id);
  const objectPage = place && objectPath(stored.project.id, place.kind, place.id);
  if (wire.operationType === 'MUFFE_DIRECTION') {
    return place && { name: nameObject(place), to: `${objectPage}/works` };
  }
  if (wire.operationType !== 'CABLE_MARKER' || !work) return undefined;
  const cable = findCableOfEnd(stored, wire.objectId) ?? findSuccessor(work, stored);
  if (cable) {
    const to = `/projects/${stored.project.id}/cables/${cable.id}${place ? `?object=${place.id}` : ''}`;
    return { name: nameCable(cable, stored.cables), to };
  }
  const section = place?.kind === 'Muffe' ? 'checklist' : 'cables';
  return place && { name: nameObject(place), to: `${objectPage}/${section}` };
}

/** The one cable that has come between the same objects since. */
function findSuccessor(
  { objectIds, besideIds }: QueuedCable,
  stored: StoredPackage,
): PackageCable | undefined {
  const laidSince = listCablesBetween(stored, objectIds).filter(({ id }) => !besideIds.includes(id));
  return laidSince.length === 1 ? laidSince[0] : undefined;
}
