import type { WorkAssignment } from '../../core/contracts/work.ts';
import type { LatestFieldOperation } from '../../offline/queue/findLatestIn.ts';

/** Counts the splices and how many of them are done, with queued changes applied. */
export function countSplices(
  assignments: readonly WorkAssignment[],
  latest: LatestFieldOperation,
): { readonly done: number; readonly total: number } {
  const done = assignments.filter(
    ({ id, progress }) => latest('SPLICE_COMPLETE', id)?.wire.payload.completed ?? progress.completed,
  );
  return { done: done.length, total: assignments.length };
}
