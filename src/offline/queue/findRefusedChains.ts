import type { QueuedOperation } from '../offlineTypes.ts';

/**
 * The ids of refused operations and of all that wait on one, directly or not: as things stand none of them will reach
 * the server. Takes the operations in local order, and what is known of those before them.
 */
export function findRefusedChains(
  operations: readonly QueuedOperation[],
  refusedBefore: ReadonlySet<string> = new Set(),
): ReadonlySet<string> {
  const refused = new Set(refusedBefore);
  for (const operation of operations) {
    const { wire, syncStatus } = operation;
    if (syncStatus === 'SYNCED') continue;
    if (isRefused(operation) || wire.dependsOn.some((id) => refused.has(id))) refused.add(wire.operationId);
  }
  return refused;
}

export function isRefused({ syncStatus }: Pick<QueuedOperation, 'syncStatus'>): boolean {
  return syncStatus === 'CONFLICT' || syncStatus === 'REJECTED';
}
