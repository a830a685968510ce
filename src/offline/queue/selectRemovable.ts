import type { OfflinePackage } from '../../core/contracts/offlinePackage.ts';
import type { QueuedOperation } from '../offlineTypes.ts';

/** How long delivered operations stay in a small queue, and in any queue while their project has no package. */
const LONGEST_WAIT_MS = 30 * 86_400_000;

/**
 * Delivered operations that the project's package already contains and on which no undelivered one depends. Without
 * a package, only old ones are removed.
 */
export function selectRemovable(
  queue: readonly QueuedOperation[],
  delivered: readonly QueuedOperation[],
  packages: readonly Pick<OfflinePackage, 'project' | 'issuedAt'>[],
  now: number,
): QueuedOperation[] {
  const issuedAtByProject = new Map(
    packages.map(({ project, issuedAt }) => [project.id, Date.parse(issuedAt)]),
  );
  const undelivered = queue.filter(({ syncStatus }) => syncStatus !== 'SYNCED');
  const needed = new Set(undelivered.flatMap(({ wire }) => wire.dependsOn));
  return delivered.filter((operation) => {
    if (needed.has(operation.wire.operationId)) return false;
    const issuedAt = issuedAtByProject.get(operation.wire.projectId);
    return issuedAt === undefined ? isAged(operation, now) : issuedAt >= appliedAt(operation);
  });
}

/** Whether the operation is old enough to be removed even if its project has no package. */
export function isAged(operation: QueuedOperation, now: number): boolean {
  return appliedAt(operation) <= now - LONGEST_WAIT_MS;
}

function appliedAt({ serverResult }: QueuedOperation): number {
  return Date.parse(serverResult?.appliedAt ?? '');
}
