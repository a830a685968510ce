import { useMemo } from 'react';
import type { QueuedOperation, StoredPackage } from '../../offline/offlineTypes.ts';
import { applyPendingOperations } from '../../offline/packages/applyPendingOperations.ts';
import { selectPackageOperations } from '../../offline/packages/selectPackageOperations.ts';
import { findLatestIn } from '../../offline/queue/findLatestIn.ts';
import { describeRemainingWork } from '../../offline/work/describeRemainingWork.ts';
import { findOpenWork, type WorkIds } from './findOpenWork.ts';
import type { ObjectWork } from './ObjectWork.ts';

/** Returns undefined if nothing is open or the package doesn't contain the object. */
export function useObjectWork(
  stored: StoredPackage | undefined,
  operations: readonly QueuedOperation[],
  { objectId, cableId, assignmentId }: WorkIds,
  begunWith = stored,
): ObjectWork | undefined {
  const open = useMemo(
    () => stored && findOpenWork(stored, { objectId, cableId, assignmentId }, begunWith),
    [stored, objectId, cableId, assignmentId, begunWith],
  );
  return useMemo(() => {
    if (!stored || !open) return undefined;
    const overlay = applyPendingOperations(stored, operations);
    const object = overlay.objects.find(({ id }) => id === open.object.id) ?? open.object;
    const packageOperations = selectPackageOperations(stored, operations);
    return {
      ...open,
      stored,
      remaining: describeRemainingWork(overlay, object),
      cables: overlay.cables,
      operations: packageOperations,
      latest: findLatestIn(packageOperations),
      queue: operations,
      recorded: findLatestIn(operations),
    };
  }, [stored, open, operations]);
}
