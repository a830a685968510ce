import type { OperationPatch, QueuedOperation, VaultSession } from '../offlineTypes.ts';
import { mayArriveThoughDiscarded, mayBeKnown } from './classifyOperation.ts';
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
    for (const { wire, shown } of operations) {
      if (!shown || refused.has(wire.operationId)) continue;
      const change = (item: QueuedOperation) => settle(index, item);
      await queue.change(session, [{ id: wire.operationId, change }], { isRepeatable: true });
    }
  };
}

/** None while it can't be told yet, or when there is nothing to change. */
function settle(index: QueueIndex, item: QueuedOperation): OperationPatch | undefined {
  const { wire, shown, localSequence } = item;
  if (!shown || mayBeKnown(item)) return undefined;
  const resource = operationResourceKey(wire);
  const earlier = index.touching(resource).filter((other) => other.localSequence < localSequence);
  const scope = { projectId: wire.projectId, shownAt: shown.at };
  const candidates = selectCandidates(scope, earlier, index.get);
  if (isVersionUncertain(resource, candidates)) return undefined;
  const { baseVersion } = planFieldOperation({ resource, shownVersion: shown.version }, candidates);
  // A discarded one may still turn out to have arrived, before or after the user saw the data.
  const isFinal = !earlier.some(mayArriveThoughDiscarded);
  if (!isFinal && baseVersion === wire.baseVersion) return undefined;
  return { wire: { ...wire, baseVersion }, ...(isFinal && { shown: undefined }) };
}
