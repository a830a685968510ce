import type { QueuedOperation, StoredPackage } from '../offlineTypes.ts';
import { findStoredValues } from '../packages/findStoredValues.ts';
import { findPlaceOfEnd, findSuccessor } from './findCableWork.ts';
import { isSameSplice, nameSplice } from './findSplice.ts';

/**
 * The id of the record that an operation writes, or of the one that has come in its place: the same pair in a new plan, the
 * same end or direction of a cable that was laid anew. None when nothing certain has.
 */
export function findPresentRecord(operation: QueuedOperation, stored: StoredPackage): string | undefined {
  const { wire } = operation;
  if (findStoredValues(stored, wire)) return wire.objectId;
  const successors = listSuccessors(operation, stored);
  return successors.length === 1 ? successors[0]?.id : undefined;
}

function listSuccessors(
  { wire, splice, cable }: QueuedOperation,
  stored: StoredPackage,
): readonly { readonly id: string }[] {
  if (wire.operationType.startsWith('SPLICE_')) {
    const owner = stored.objects.find(({ id }) => id === splice?.objectId);
    return (owner?.assignments ?? []).filter(
      (assignment) => splice && isSameSplice(splice, nameSplice(assignment, splice.objectId, stored.cables)),
    );
  }
  const successor = cable && findSuccessor(cable, stored);
  const placeId = cable?.place?.id;
  if (!successor || placeId === undefined) return [];
  if (wire.operationType === 'CABLE_MARKER') {
    return successor.ends.filter((end) => findPlaceOfEnd(successor, end) === placeId);
  }
  if (wire.operationType !== 'MUFFE_DIRECTION') return [];
  const { works = [] } = stored.snapshots.find(({ id }) => id === placeId)?.data ?? {};
  return works.filter(({ connectionId }) => connectionId === successor.id);
}
