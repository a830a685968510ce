import type { ImportCounts } from '../../core/contracts/projectImports.ts';

export interface AutoTasks {
  readonly kvzChecklists: number;
  readonly muffeChecklists: number;
  readonly splices: number;
  readonly total: number;
}

/** Estimates how many tasks a new project starts with. */
export function estimateAutoTasks(counts: ImportCounts): AutoTasks {
  const kvzChecklists = counts.kvzs * 5;
  const muffeChecklists = counts.muffes * 2;
  const splices =
    counts.muffeSpliceAssignments +
    counts.muffeTransitAssignments +
    counts.muffeHouseDropAssignments +
    counts.popConfirmedAssignments;
  return { kvzChecklists, muffeChecklists, splices, total: kvzChecklists + muffeChecklists + splices };
}
