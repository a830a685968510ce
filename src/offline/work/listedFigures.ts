import { type WorkFigures, WorkObjectKind } from '../../core/contracts/work.ts';

/** The figures that screens show of a project, to be compared; of a part of it only the progress is the project's own. */
export function listedFigures({ overall, counts, objectCounts }: WorkFigures, isPart: boolean): string {
  const progress = [overall.percent, overall.planningComplete];
  if (isPart) return JSON.stringify(progress);
  const states = Object.entries(counts).filter(([, count]) => count > 0);
  const totals = WorkObjectKind.options.map((kind) => objectCounts[kind]?.total ?? 0);
  return JSON.stringify([progress, states.sort(), totals]);
}
