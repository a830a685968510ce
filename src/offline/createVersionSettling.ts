import type { OperationQueue } from './createOperationQueue.ts';
import type { QueueIndex } from './createQueueIndex.ts';
import { isRefused } from './findRefusedChains.ts';
import type { QueuedOperation, VaultSession } from './offlineTypes.ts';
import { operationResourceKey } from './operationResourceKey.ts';
import { isVersionOpen, planFieldOperation, selectCandidates } from './planFieldOperation.ts';

/**
 * Some operations were entered while another was under way that raises the version of their record. Once it is known
 * when that one was applied, they get the version that is right.
 */
export function createVersionSettling(queue: OperationQueue, index: QueueIndex) {
  return async (session: VaultSession): Promise<void> => {
    // In order, since each builds on the one before. What is parked with its whole project can't be judged yet.
    const open = (await queue.list(session)).filter((item) => item.shown && !isRefused(item));
    for (const item of open) {
      const baseVersion = findVersion(index, item);
      if (baseVersion === undefined) continue;
      const change = ({ wire }: QueuedOperation) => ({ wire: { ...wire, baseVersion }, shown: undefined });
      await queue.change(session, [{ id: item.wire.operationId, change }], { isRepeatable: true });
    }
  };
}

/** None while it can't be told yet. */
function findVersion(index: QueueIndex, { wire, shown, localSequence }: QueuedOperation): number | undefined {
  const resource = operationResourceKey(wire);
  const earlier = index.touching(resource).filter((other) => other.localSequence < localSequence);
  const scope = { projectId: wire.projectId, ...(shown?.at !== undefined && { shownAt: shown.at }) };
  const candidates = selectCandidates(scope, earlier, index.get);
  if (!shown || isVersionOpen(resource, candidates)) return undefined;
  return planFieldOperation({ resource, shownVersion: shown.version }, candidates).baseVersion;
}
