import type { WorkSummary } from '../../core/contracts/work.ts';

/** The figures that screens show of a project, to be compared; of a part of it only the progress is the project's own. */
export function listedFigures({ overall, counts, objectCounts }: WorkSummary, isPart: boolean): string {
  const progress = [overall.percent, overall.planningComplete];
  if (isPart) return JSON.stringify(progress);
  const states = Object.entries(counts).filter(([, count]) => count > 0);
  const totals = Object.entries(objectCounts).map(([kind, { total }]) => [kind, total]);
  return JSON.stringify([progress, states.sort(), totals.sort()]);
}
