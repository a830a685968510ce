import type { WorkPackage } from '../core/contracts/offlinePackage.ts';
import { findRefusedChains } from './findRefusedChains.ts';
import type { QueuedOperation } from './offlineTypes.ts';
import { snapshotIssuedAt } from './snapshotIssuedAt.ts';

/** The queued operations whose change the package doesn't show yet, in local order. */
export function selectPackageOperations(
  workPackage: WorkPackage,
  queue: readonly QueuedOperation[],
): readonly QueuedOperation[] {
  const ofPackage = queue
    .filter(({ wire }) => wire.projectId === workPackage.project.id && wire.userId === workPackage.user.id)
    .sort((a, b) => a.localSequence - b.localSequence);
  const refused = findRefusedChains(ofPackage);
  return ofPackage.filter(
    (operation) =>
      !refused.has(operation.wire.operationId) &&
      operation.wire.operationType !== 'KVZ_READY' &&
      (operation.syncStatus !== 'SYNCED' || isNewerThanData(operation, workPackage)),
  );
}

function isNewerThanData({ wire, serverResult }: QueuedOperation, workPackage: WorkPackage): boolean {
  const issuedAt = snapshotIssuedAt(workPackage, wire);
  return Date.parse(serverResult?.appliedAt ?? '') > Date.parse(issuedAt ?? '');
}
