import type { ImportModel } from '../../../src/core/contracts/importModel.ts';
import type { Change } from '../../Change.ts';
import { buildModel } from '../buildModel.ts';
import { changeImport } from '../changeImport.ts';
import { type FullImport, modelOf } from '../modelOf.ts';
import type { IssueLanguage } from '../writeIssue.ts';
import type { WorkbookChange, WorkbookEdits } from './WorkbookChange.ts';

export type Correction = Omit<WorkbookChange, 'kind' | 'errorCounts'>;

/** The import's model if these edits were made. Nothing changes. */
export function tryEdits(
  { source, changes }: FullImport,
  edits: WorkbookEdits,
  language: IssueLanguage,
): ImportModel {
  const change: WorkbookChange = {
    ...{ kind: 'WORKBOOK', panel: 'ROWS', action: '', objectLabel: null, reason: null, deferred: [] },
    summary: { code: 'CELL_CORRECTED' },
    errorCounts: { before: 0, after: 0 },
    edits,
  };
  return buildModel(source, [...changes, { userId: '', at: '', ...change }], language);
}

/** Adds one more correction to an import. Its issues are gone once the rows, read anew, no longer cause them. */
export function correctImport(
  draft: FullImport,
  change: Change,
  language: IssueLanguage,
  correction: Correction,
): void {
  const before = countErrors(modelOf(draft, language));
  const after = countErrors(tryEdits(draft, correction.edits, language));
  changeImport(draft, change, { kind: 'WORKBOOK', ...correction, errorCounts: { before, after } });
}

export function countErrors({ issues }: ImportModel): number {
  return issues.filter(({ severity }) => severity === 'ERROR' || severity === 'REVIEW_REQUIRED').length;
}
