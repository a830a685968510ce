import type { OfflinePackage } from '../../core/contracts/offlinePackage.ts';
import type { QueuedOperation } from '../offlineTypes.ts';

/** So long a delivered item waits for a package of its project that never comes. */
const LONGEST_WAIT_MS = 30 * 86_400_000;

/** Those of the delivered items that nobody needs: the project's package shows their change, and nothing waits for them. */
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
  return delivered.filter((item) => {
    if (needed.has(item.wire.operationId)) return false;
    const issuedAt = issuedAtByProject.get(item.wire.projectId);
    return issuedAt === undefined ? isAged(item, now) : issuedAt >= appliedAt(item);
  });
}

/** Old enough to go without a package that shows the change. */
export function isAged(item: QueuedOperation, now: number): boolean {
  return appliedAt(item) <= now - LONGEST_WAIT_MS;
}

function appliedAt({ serverResult }: QueuedOperation): number {
  return Date.parse(serverResult?.appliedAt ?? '');
}
