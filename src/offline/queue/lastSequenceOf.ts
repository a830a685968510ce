import type { QueuedOperation } from '../offlineTypes.ts';

/** The number of the last entry in a queue, which is in local order; 0 when it is empty. */
export function lastSequenceOf(queue: readonly QueuedOperation[]): number {
  return queue.at(-1)?.localSequence ?? 0;
}
