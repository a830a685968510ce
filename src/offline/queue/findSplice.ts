import type { OperationWire } from '../../core/contracts/operations.ts';
import type { WorkAssignment } from '../../core/contracts/work.ts';
import { describeSplice } from '../../core/display/describeSplice.ts';
import type { QueuedSplice, StoredPackage } from '../offlineTypes.ts';
import { indexPackage } from '../packages/indexPackage.ts';

/** The splice that an operation works on, tells of or shows; none when the package doesn't hold it. */
export function findSplice(wire: OperationWire, stored: StoredPackage | undefined): QueuedSplice | undefined {
  const assignmentId = readAssignmentId(wire);
  if (!stored || assignmentId === undefined) return undefined;
  const [position = -1] = indexPackage(stored).objects.get(assignmentId) ?? [];
  const holder = stored.objects[position];
  const assignment = holder?.assignments?.find(({ id }) => id === assignmentId);
  if (!holder || !assignment) return undefined;
  const objectId = assignment.offline?.objectId ?? holder.id;
  const pair = describeSplice(assignment, objectId, stored.cables);
  return { objectId, pair, ...(assignment.sourceCableId && { tubes: identifyTubes(assignment) }) };
}

/** Whether the assignment of another plan joins the same tubes, or what people call the same. */
export function isSameSplice(
  { objectId, pair, tubes }: QueuedSplice,
  assignment: WorkAssignment,
  { cables }: Pick<StoredPackage, 'cables'>,
): boolean {
  return tubes === identifyTubes(assignment) || pair === describeSplice(assignment, objectId, cables);
}

function identifyTubes(assignment: WorkAssignment): string {
  const { sourceCableId, sourceTube, targetCableId, targetTube, evs, cassette, position } = assignment;
  return JSON.stringify([sourceCableId, sourceTube, targetCableId, targetTube, evs, cassette, position]);
}

function readAssignmentId({ operationType, objectId, payload }: OperationWire): string | undefined {
  switch (operationType) {
    case 'SPLICE_START':
    case 'SPLICE_COMPLETE':
      return objectId;
    case 'COMMENT':
      return payload.assignmentId;
    case 'PHOTO_UPLOAD':
      return payload.scope.type === 'SPLICE' ? payload.scope.assignmentId : undefined;
    default:
      return undefined;
  }
}
