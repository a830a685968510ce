import type { OfflinePackage } from '../core/contracts/offlinePackage.ts';
import type { QueuedOperation } from './offlineTypes.ts';

/** So long a delivered item waits for a package of its project that never comes. */
const LONGEST_WAIT_MS = 30 * 86_400_000;

/** Delivered items that nobody needs any more: the project's package shows their change, and nothing waits for them. */
export function selectRemovable(
  queue: readonly QueuedOperation[],
  packages: readonly Pick<OfflinePackage, 'project' | 'issuedAt'>[],
  now: number,
): QueuedOperation[] {
  const issuedAtByProject = new Map(
    packages.map(({ project, issuedAt }) => [project.id, Date.parse(issuedAt)]),
  );
  const undelivered = queue.filter(({ syncStatus }) => syncStatus !== 'SYNCED');
  const needed = new Set(undelivered.flatMap(({ wire }) => wire.dependsOn));
  return queue.filter(({ wire, syncStatus, serverResult }) => {
    if (syncStatus !== 'SYNCED' || needed.has(wire.operationId)) return false;
    const appliedAt = Date.parse(serverResult?.appliedAt ?? '');
    const issuedAt = issuedAtByProject.get(wire.projectId);
    return issuedAt === undefined ? appliedAt <= now - LONGEST_WAIT_MS : issuedAt >= appliedAt;
  });
}
