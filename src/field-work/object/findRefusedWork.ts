import type { QueuedOperation } from '../../offline/offlineTypes.ts';
import { classifyOperation } from '../../offline/queue/classifyOperation.ts';
import { findQueuedOperations } from '../../offline/queue/findQueuedOperations.ts';
import type { ObjectWork } from './ObjectWork.ts';

/**
 * The first thing recorded at the object that somebody has to look at; none while all is well. What the open section names
 * itself doesn't count.
 */
export function findRefusedWork(work: ObjectWork, section?: string): QueuedOperation | undefined {
  const { object, snapshot, remaining, queue } = work;
  const named = section === 'splice-map' || section === 'splice-plan' ? findRefusedSplices(work) : [];
  const parts = [
    ...(object.assignments ?? []),
    ...(snapshot.works ?? []),
    ...remaining.cables.flatMap(({ ends }) => ends),
  ];
  const isDue = (operation: QueuedOperation) =>
    classifyOperation(operation).requiresAttention && !named.includes(operation);
  return (
    [object, ...parts].flatMap(({ id }) => findQueuedOperations(queue, id)).find(isDue) ??
    queue.find((operation) => {
      const placeId = operation.splice?.objectId ?? operation.cable?.place?.id;
      return placeId === object.id && isDue(operation);
    })
  );
}

/** The splices of the object that the server didn't take. When its plan was replaced, the package holds them no longer. */
export function findRefusedSplices({
  object,
  queue,
}: Pick<ObjectWork, 'object' | 'queue'>): QueuedOperation[] {
  return queue.filter((operation) => {
    if (operation.splice?.objectId !== object.id || !operation.wire.operationType.startsWith('SPLICE_')) {
      return false;
    }
    const { isActiveConflict, isGenuineRejected } = classifyOperation(operation);
    return isActiveConflict || isGenuineRejected;
  });
}
