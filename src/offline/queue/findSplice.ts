import type { OperationWire } from '../../core/contracts/operations.ts';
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
  return { objectId, pair: describeSplice(assignment, objectId, stored.cables) };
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
