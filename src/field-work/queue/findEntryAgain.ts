import { nameCable } from '../../core/display/nameCable.ts';
import { nameObject } from '../../core/display/nameObject.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import type { QueuedOperation, StoredPackage } from '../../offline/offlineTypes.ts';
import { findCableOfEnd } from '../../offline/packages/findStoredValues.ts';
import { classifyOperation } from '../../offline/queue/classifyOperation.ts';
import { findCableWork, findSuccessor, listLaidSince } from '../../offline/queue/findCableWork.ts';
import { isTooLongToMove } from '../../offline/sync/adaptToRefusal.ts';

interface EntryPlace {
  readonly name: string;
  readonly to: string;
}

/**
 * Where work on a cable that the server has refused is entered again, or a comment that can't go as it is; none for other
 * work, and while it isn't refused.
 */
export function findEntryAgain(
  operation: QueuedOperation,
  packages: readonly StoredPackage[],
): EntryPlace | undefined {
  const { wire } = operation;
  const { isActiveConflict, isGenuineRejected } = classifyOperation(operation);
  const isRefused = isActiveConflict || isGenuineRejected;
  const stored = packages.find(({ project }) => project.id === wire.projectId);
  if (!isRefused || !stored || stored.deleted || stored.revoked) return undefined;

  if (isTooLongToMove(operation)) {
    const object = stored.objects.find(({ id }) => id === wire.objectId);
    const page = object && objectPath(stored.project.id, object.kind, object.id);
    return object && { name: nameObject(object), to: `${page}/comments` };
  }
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
  // A list in which it no longer stands leads nowhere.
  if (listLaidSince(work, stored).length === 0) return undefined;
  const section = place?.kind === 'Muffe' ? 'checklist' : 'cables';
  return place && { name: nameObject(place), to: `${objectPage}/${section}` };
}
