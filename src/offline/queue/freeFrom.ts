import type { OperationPatch, QueuedOperation } from '../offlineTypes.ts';

/** What becomes of an operation that needn't wait for others any more. */
export function freeFrom(
  endedIds: ReadonlySet<string>,
  { wire, lastError }: QueuedOperation,
): OperationPatch {
  const isWaiting = lastError === 'OFFLINE_DEPENDENCY_PENDING';
  return {
    wire: { ...wire, dependsOn: wire.dependsOn.filter((id) => !endedIds.has(id)) },
    ...(isWaiting && { syncStatus: 'PENDING', lastError: null, nextRetryAt: 0 }),
  };
}
