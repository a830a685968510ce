import type { WorkAssignment, WorkObject } from '../../core/contracts/work.ts';
import type { QueuedOperation, StoredPackage } from '../offlineTypes.ts';
import { applyPendingOperations } from '../packages/applyPendingOperations.ts';
import { snapshotIssuedAt } from '../packages/snapshotIssuedAt.ts';
import { describeRemainingWork } from './describeRemainingWork.ts';
import { listAwaitedKvz } from './listAwaitedKvz.ts';

/**
 * Returns the POP without the blocks of splices whose cabinets have been completed since the POP was copied to the
 * device. Queued entries count, too, since they are delivered before the splices.
 */
export function releaseSplices(
  pop: WorkObject,
  stored: StoredPackage,
  queue: readonly QueuedOperation[],
): WorkObject {
  const overlay = applyPendingOperations(stored, queue);
  const copiedAt = (objectId: string) => Date.parse(snapshotIssuedAt(stored, { objectId }));
  const isReleased = (splice: WorkAssignment) => {
    const kvzIds = splice.blocked === 'WORK_KVZ_NOT_READY' ? listAwaitedKvz(splice, stored.cables) : [];
    const isCompletedSince = (id: string) => !isInstalled(stored, id) || copiedAt(id) > copiedAt(pop.id);
    return kvzIds.every((id) => isInstalled(overlay, id)) && kvzIds.some(isCompletedSince);
  };
  const assignments = pop.assignments?.map((splice) =>
    isReleased(splice) ? { ...splice, blocked: null } : splice,
  );
  return { ...pop, assignments };
}

function isInstalled(known: StoredPackage, kvzId: string): boolean {
  const kvz = known.objects.find(({ id }) => id === kvzId);
  if (!kvz) return false;
  const { installationUnits } = describeRemainingWork(known, kvz);
  return installationUnits.known && installationUnits.done === installationUnits.total;
}
