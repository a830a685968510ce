import type { QueuedOperation } from '../../offline/offlineTypes.ts';
import { classifyOperation } from '../../offline/queue/classifyOperation.ts';
import { findQueuedOperations } from '../../offline/queue/findQueuedOperations.ts';
import type { ObjectWork } from './ObjectWork.ts';

/** The first thing recorded at the object that somebody has to look at; none while all is well. */
export function findRefusedWork({
  object,
  snapshot,
  remaining,
  queue,
}: ObjectWork): QueuedOperation | undefined {
  const parts = [
    ...(object.assignments ?? []),
    ...(snapshot.works ?? []),
    ...remaining.cables.flatMap(({ ends }) => ends),
  ];
  return [object, ...parts]
    .flatMap(({ id }) => findQueuedOperations(queue, id))
    .find((operation) => classifyOperation(operation).requiresAttention);
}
