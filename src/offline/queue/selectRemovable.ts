import type { OfflinePackage } from '../../core/contracts/offlinePackage.ts';
import type { QueuedOperation } from '../offlineTypes.ts';

/** So long a delivered operation waits for a package of its project that never comes. */
const LONGEST_WAIT_MS = 30 * 86_400_000;

/** Those of the delivered operations that nobody needs: the project's package shows their change, and nothing waits for them. */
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

/** Old enough to go without a package that shows the change. */
export function isAged(operation: QueuedOperation, now: number): boolean {
  return appliedAt(operation) <= now - LONGEST_WAIT_MS;
}

function appliedAt({ serverResult }: QueuedOperation): number {
  return Date.parse(serverResult?.appliedAt ?? '');
}
