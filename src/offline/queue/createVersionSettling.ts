import type { QueuedOperation, VaultSession } from '../offlineTypes.ts';
import type { OperationQueue } from './createOperationQueue.ts';
import type { QueueIndex } from './createQueueIndex.ts';
import { findRefusedChains } from './findRefusedChains.ts';
import { operationResourceKey } from './operationResourceKey.ts';
import { isVersionUncertain, planFieldOperation, selectCandidates } from './planFieldOperation.ts';

/**
 * Some operations were entered while another was under way that raises the version of their record. Once it is known
 * when that one was applied, they get the version that is right.
 */
export function createVersionSettling(queue: OperationQueue, index: QueueIndex) {
  return async (session: VaultSession): Promise<void> => {
    const operations = await queue.list(session);
    // What is refused, parked or waits for such a one can't be judged yet.
    const refused = findRefusedChains(operations);
    // In order, since each builds on the one before.
    for (const item of operations) {
      const baseVersion = refused.has(item.wire.operationId) ? undefined : findVersion(index, item);
      if (baseVersion === undefined) continue;
      const change = ({ wire }: QueuedOperation) => ({ wire: { ...wire, baseVersion }, shown: undefined });
      await queue.change(session, [{ id: item.wire.operationId, change }], { isRepeatable: true });
    }
  };
}

/** None while it can't be told yet, or when it is settled. */
function findVersion(index: QueueIndex, { wire, shown, localSequence }: QueuedOperation): number | undefined {
  if (!shown) return undefined;
  const resource = operationResourceKey(wire);
  const earlier = index.touching(resource).filter((other) => other.localSequence < localSequence);
  const scope = { projectId: wire.projectId, shownAt: shown.at };
  const candidates = selectCandidates(scope, earlier, index.get);
  if (isVersionUncertain(resource, candidates)) return undefined;
  return planFieldOperation({ resource, shownVersion: shown.version }, candidates).baseVersion;
}
