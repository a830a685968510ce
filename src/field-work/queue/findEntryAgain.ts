import { nameCable } from '../../core/display/nameCable.ts';
import { nameObject } from '../../core/display/nameObject.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import type { QueuedCable, QueuedOperation, StoredPackage } from '../../offline/offlineTypes.ts';
import { findCableOfEnd } from '../../offline/packages/findStoredValues.ts';
import { classifyOperation } from '../../offline/queue/classifyOperation.ts';
import { findCableWork, findSuccessor, listLaidSince } from '../../offline/queue/findCableWork.ts';
import { isTooLongToMove } from '../../offline/sync/adaptToRefusal.ts';
import { findOpenWork } from '../object/findOpenWork.ts';

interface EntryPlace {
  readonly name: string;
  readonly to: string;
}

/**
 * Where a refused count of cassettes, work on a cable, or a comment that can't go as it is, is entered again; none for
 * other work, and while it isn't refused.
 */
export function findEntryAgain(
  operation: QueuedOperation,
  packages: readonly StoredPackage[],
): EntryPlace | undefined {
  const { wire } = operation;
  const stored = findRefusedPackage(operation, packages);
  if (!stored) return undefined;

  const work = operation.cable ?? findCableWork(wire, stored);
  switch (wire.operationType) {
    case 'COMMENT':
      return isTooLongToMove(operation) ? leadTo(stored, wire.objectId, 'comments') : undefined;
    case 'KVZ_CASSETTES': {
      const planned = findOpenWork(stored, { objectId: wire.objectId })?.snapshot.plannedCassettes;
      // Where none are planned there is nothing to count.
      return planned ? leadTo(stored, wire.objectId, 'cassettes') : undefined;
    }
    case 'MUFFE_CASSETTES':
      return leadTo(stored, wire.objectId, 'checklist');
    case 'MUFFE_DIRECTION':
      return leadTo(stored, findClosureToPrepare(wire.objectId, work, stored), 'works');
    case 'CABLE_MARKER':
      return work && findCableAgain(wire.objectId, work, stored);
    default:
      return undefined;
  }
}

/** The package of an entry that the server has refused, while it tells how things are there. */
export function findRefusedPackage(
  operation: QueuedOperation,
  packages: readonly StoredPackage[],
): StoredPackage | undefined {
  const { isActiveConflict, isGenuineRejected } = classifyOperation(operation);
  if (!isActiveConflict && !isGenuineRejected) return undefined;
  const stored = packages.find(({ project }) => project.id === operation.wire.projectId);
  return stored?.deleted || stored?.revoked ? undefined : stored;
}

/** A section of an object's page; none when the package can't show the object. */
function leadTo(
  stored: StoredPackage,
  objectId: string | undefined,
  section: string,
): EntryPlace | undefined {
  const object = findOpenWork(stored, { objectId })?.object;
  return (
    object && {
      name: nameObject(object),
      to: `${objectPath(stored.project.id, object.kind, object.id)}/${section}`,
    }
  );
}

/** The closure whose list has the direction, or that of a cable that was laid since in its place. */
function findClosureToPrepare(
  directionId: string,
  work: QueuedCable | undefined,
  stored: StoredPackage,
): string | undefined {
  const laidSince = work ? listLaidSince(work, stored).map(({ id }) => id) : [];
  const closure = stored.snapshots.find(({ id, data }) =>
    data.works?.some(
      (direction) =>
        direction.id === directionId ||
        (id === work?.place?.id && laidSince.includes(direction.connectionId ?? '')),
    ),
  );
  return closure?.id;
}

function findCableAgain(endId: string, work: QueuedCable, stored: StoredPackage): EntryPlace | undefined {
  const place = stored.objects.find(({ id }) => id === work.place?.id);
  const cable = findCableOfEnd(stored, endId) ?? findSuccessor(work, stored);
  if (cable) {
    const to = `/projects/${stored.project.id}/cables/${cable.id}${place ? `?object=${place.id}` : ''}`;
    return { name: nameCable(cable, stored.cables), to };
  }
  // A list in which it no longer stands leads nowhere.
  if (listLaidSince(work, stored).length === 0) return undefined;
  return leadTo(stored, place?.id, place?.kind === 'Muffe' ? 'checklist' : 'cables');
}
