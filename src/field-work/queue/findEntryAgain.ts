import type { OperationWire } from '../../core/contracts/operations.ts';
import type { WorkAssignment } from '../../core/contracts/work.ts';
import { nameCable } from '../../core/display/nameCable.ts';
import { nameObject } from '../../core/display/nameObject.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import type { QueuedCable, QueuedOperation, StoredPackage } from '../../offline/offlineTypes.ts';
import { cableObjectIds } from '../../offline/packages/cableObjectIds.ts';
import { findCableOfEnd } from '../../offline/packages/findStoredValues.ts';
import { classifyOperation } from '../../offline/queue/classifyOperation.ts';
import { findCableWork, findSuccessor, listLaidSince } from '../../offline/queue/findCableWork.ts';
import { isSameSplice, nameSplice } from '../../offline/queue/findSplice.ts';
import { isTooLongToMove } from '../../offline/sync/adaptToRefusal.ts';
import { findOpenWork } from '../object/findOpenWork.ts';

interface EntryPlace {
  readonly name: string;
  readonly to: string;
}

/**
 * Finds where the user can enter a refused operation again, or another `operation` that depends on it. Undefined if
 * `refused` is in any other state, or if the content can no longer be entered anywhere.
 */
export function findEntryAgain(
  refused: QueuedOperation,
  packages: readonly StoredPackage[],
  operation = refused,
): EntryPlace | undefined {
  const { wire } = operation;
  const { objectId } = wire;
  const stored = findRefusedPackage(refused, packages);
  if (!stored) return undefined;

  const work = operation.cable ?? findCableWork(wire, stored);
  switch (wire.operationType) {
    case 'KVZ_CHECKLIST':
    case 'LEGACY_KVZ_CHECKLIST':
    case 'MUFFE_CHECKLIST':
    case 'MUFFE_CASSETTES':
      return leadTo(stored, objectId, 'checklist');
    case 'KVZ_LABEL': {
      // If the cabinet has cables, each of them has labels of its own.
      const hasCables = stored.cables.some((cable) => cableObjectIds(cable).includes(objectId));
      return leadTo(stored, objectId, hasCables ? 'cables' : 'checklist');
    }
    case 'KVZ_CASSETTES': {
      const planned = findOpenWork(stored, { objectId })?.snapshot.plannedCassettes;
      // If no cassettes are planned, the section has nothing to count.
      return planned ? leadTo(stored, objectId, 'cassettes') : undefined;
    }
    case 'POP_INSTALLATION':
      return leadTo(stored, objectId, 'installation');
    case 'MUFFE_DIRECTION':
      return leadTo(stored, findClosureToPrepare(objectId, work, stored), 'works');
    case 'CABLE_MARKER':
      return work && findCableAgain(wire, work, stored);
    case 'SPLICE_START':
    case 'SPLICE_COMPLETE':
      return findSpliceAgain(operation, stored);
    case 'COMMENT':
      return isTooLongToMove(operation) ? leadTo(stored, objectId, 'comments') : undefined;
    case 'KVZ_READY':
    case 'KVZ_LENGTH':
    case 'PHOTO_UPLOAD':
    case 'PHOTO_DELETE':
      return undefined;
  }
}

/**
 * The package for a refused operation. Undefined if the operation isn't refused, or if the package's project was
 * deleted or revoked.
 */
export function findRefusedPackage(
  operation: QueuedOperation,
  packages: readonly StoredPackage[],
): StoredPackage | undefined {
  const { isActiveConflict, isGenuineRejected } = classifyOperation(operation);
  if (!isActiveConflict && !isGenuineRejected) return undefined;
  const stored = packages.find(({ project }) => project.id === operation.wire.projectId);
  return stored?.deleted || stored?.revoked ? undefined : stored;
}

/** A section of an object's page; undefined if the package doesn't contain the object. */
function leadTo(
  stored: StoredPackage,
  objectId: string | undefined,
  section: string,
): EntryPlace | undefined {
  const object = findOpenWork(stored, { objectId })?.object;
  return (
    object && {
      name: nameObject(object),
      to: fieldPage(`${objectPath(stored.project.id, object.kind, object.id)}/${section}`),
    }
  );
}

/**
 * Finds the closure that lists the direction. If its cable has been replaced, finds the closure where the work was
 * done, provided that it lists a possible replacement.
 */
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

function findCableAgain(
  wire: OperationWire,
  work: QueuedCable,
  stored: StoredPackage,
): EntryPlace | undefined {
  const place = stored.objects.find(({ id }) => id === work.place?.id);
  const cable = findCableOfEnd(stored, wire.objectId) ?? findSuccessor(work, stored);
  if (cable) {
    const path = `/projects/${stored.project.id}/cables/${cable.id}`;
    // If the office has moved the end elsewhere, the user must know before entering the same value there.
    const isMoved = work.place && !cableObjectIds(cable).includes(work.place.id);
    const movedTo = isMoved ? findCableWork(wire, stored)?.place : undefined;
    const shown = movedTo ?? place;
    return {
      name: [nameCable(cable, stored.cables), movedTo?.name].filter(Boolean).join(' · '),
      to: fieldPage(path, shown && { object: shown.id }),
    };
  }
  // The object's list of cables only helps if it contains a possible replacement.
  if (listLaidSince(work, stored).length === 0) return undefined;
  return leadTo(stored, place?.id, place?.kind === 'Muffe' ? 'checklist' : 'cables');
}

/** The page of the splice. A new plan may contain a splice of the same two tubes under another id. */
function findSpliceAgain({ wire, splice }: QueuedOperation, stored: StoredPackage): EntryPlace | undefined {
  const all = stored.objects.flatMap(({ assignments = [] }) => assignments);
  const isSamePair = (assignment: WorkAssignment) =>
    splice !== undefined &&
    assignment.offline?.objectId === splice.objectId &&
    isSameSplice(splice, nameSplice(assignment, splice.objectId, stored.cables));
  const again = all.find(({ id }) => id === wire.objectId) ?? all.find(isSamePair);
  const work = again && findOpenWork(stored, { assignmentId: again.id });
  return (
    work && {
      name: nameObject(work.object),
      to: fieldPage(`/projects/${stored.project.id}/splices/${again.id}`),
    }
  );
}

/**
 * `fieldWork` also opens the field-work view for administrators: what they enter on the server's screen doesn't
 * resolve the refused operation.
 */
function fieldPage(path: string, query: Readonly<Record<string, string>> = {}): string {
  return `${path}?${new URLSearchParams({ ...query, fieldWork: '1' })}`;
}
