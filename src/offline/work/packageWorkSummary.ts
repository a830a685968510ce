import type { OfflinePackage } from '../../core/contracts/offlinePackage.ts';
import { type WorkObjectKind, WorkStatus, type WorkSummary } from '../../core/contracts/work.ts';

/** Computes the project's work summary from its package, in the server's format. */
export function packageWorkSummary({ progress, objects, comments, activity }: OfflinePackage): WorkSummary {
  const counts: Record<string, number> = Object.fromEntries(WorkStatus.options.map((status) => [status, 0]));
  for (const { status } of objects) counts[status] = (counts[status] ?? 0) + 1;
  const countKind = (kind: WorkObjectKind) => ({
    total: objects.filter((object) => object.kind === kind).length,
  });
  const assignmentIds = new Set(objects.flatMap(({ assignments = [] }) => assignments.map(({ id }) => id)));
  return {
    overall: progress,
    objectCounts: { Kvz: countKind('Kvz'), Muffe: countKind('Muffe'), Pop: countKind('Pop') },
    counts,
    weldCounts: { total: assignmentIds.size },
    comments,
    activity,
    objects,
  };
}
