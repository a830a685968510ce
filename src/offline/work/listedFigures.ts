import { type WorkFigures, WorkObjectKind } from '../../core/contracts/work.ts';

/** A project's displayed numbers, for comparison. If the device lacks a part, only the progress is comparable. */
export function listedFigures({ overall, counts, objectCounts }: WorkFigures, isPart: boolean): string {
  const progress = [overall.percent, overall.planningComplete];
  if (isPart) return JSON.stringify(progress);
  const states = Object.entries(counts).filter(([, count]) => count > 0);
  const totals = WorkObjectKind.options.map((kind) => objectCounts[kind]?.total ?? 0);
  return JSON.stringify([progress, states.sort(), totals]);
}
