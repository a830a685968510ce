import type { QueuedOperation } from '../../offline/offlineTypes.ts';
import { classifyOperation } from '../../offline/queue/classifyOperation.ts';
import { findQueuedOperations } from '../../offline/queue/findQueuedOperations.ts';
import type { ObjectWork } from './ObjectWork.ts';

/**
 * Returns the first operation that needs attention among those recorded at the object, or undefined. Ignores
 * refused splices if the open section lists them itself.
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

/**
 * The refused operations on splices of the object. Found through the queue, since the package no longer contains
 * the splices of a replaced plan.
 */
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
