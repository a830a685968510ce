import type { PackageCable } from '../../core/contracts/offlinePackage.ts';
import type { OperationWire } from '../../core/contracts/operations.ts';
import type { WorkAssignment } from '../../core/contracts/work.ts';
import { describeSplice } from '../../core/display/describeSplice.ts';
import type { QueuedSplice, StoredPackage } from '../offlineTypes.ts';
import { indexPackage } from '../packages/indexPackage.ts';
import { listAwaitedKvz } from '../work/listAwaitedKvz.ts';

/** The splice that an operation is about; undefined if there is none or the package lacks it. */
export function findSplice(wire: OperationWire, stored: StoredPackage | undefined): QueuedSplice | undefined {
  const assignmentId = readAssignmentId(wire);
  if (!stored || assignmentId === undefined) return undefined;
  const [position = -1] = indexPackage(stored).objects.get(assignmentId) ?? [];
  const owner = stored.objects[position];
  const assignment = owner?.assignments?.find(({ id }) => id === assignmentId);
  if (!owner || !assignment) return undefined;
  const objectId = assignment.offline?.objectId ?? owner.id;
  const kvzIds = owner.kind === 'Pop' ? listAwaitedKvz(assignment, stored.cables) : [];
  return { ...nameSplice(assignment, objectId, stored.cables), ...(kvzIds.length > 0 && { kvzIds }) };
}

/** Identifies the splice of an assignment at its closure or POP. */
export function nameSplice(
  assignment: WorkAssignment,
  objectId: string,
  cables: readonly PackageCable[],
): QueuedSplice {
  const tubes = assignment.sourceCableId && identifyTubes(assignment);
  return { objectId, pair: describeSplice(assignment, objectId, cables), ...(tubes && { tubes }) };
}

/** Whether both splices join the same tubes, judged by the displayed names or by the ids. */
export function isSameSplice(a: QueuedSplice, b: QueuedSplice): boolean {
  return a.pair === b.pair || (a.tubes !== undefined && a.tubes === b.tubes);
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
