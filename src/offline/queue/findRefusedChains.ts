import type { QueuedOperation } from '../offlineTypes.ts';

/**
 * Ids of the refused operations and of all that depend on them, directly or not: as things stand, none will reach
 * the server. Expects operations ordered by `localSequence`; `refusedBefore` is the result for the preceding ones.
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
