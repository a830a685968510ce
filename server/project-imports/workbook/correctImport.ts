import type { ImportModel } from '../../../src/core/contracts/importModel.ts';
import type { Change } from '../../Change.ts';
import type { WorkbookChange, WorkbookEdits } from '../../records/workbookChanges.ts';
import { changeImport } from '../changeImport.ts';
import { findDeferrals } from '../findings.ts';
import { type FullImport, keepModel, modelOf } from '../modelOf.ts';
import type { IssueLanguage } from '../writeIssue.ts';

export type Correction = Omit<WorkbookChange, 'kind' | 'errorCounts' | 'version'>;

/** Returns a copy of the import with these edits. The original doesn't change. */
export function copyWith(draft: FullImport, edits: WorkbookEdits): FullImport {
  const change: WorkbookChange = {
    ...{ kind: 'WORKBOOK', panel: 'ROWS', action: '', objectLabel: null, reason: null, deferred: [] },
    summary: { code: 'CELL_CORRECTED' },
    errorCounts: { before: 0, after: 0 },
    version: draft.version + 1,
    edits,
  };
  return {
    ...draft,
    // `modelOf` memoizes the model by its source, so the copy needs a separate object.
    source: { ...draft.source },
    changes: [...draft.changes, { userId: '', at: '', ...change }],
  };
}

/** Returns the model that the import would have with these edits, without changing the import. */
export function tryEdits(draft: FullImport, edits: WorkbookEdits, language: IssueLanguage): ImportModel {
  return modelOf(copyWith(draft, edits), language);
}

/**
 * Adds a correction to an import. A no-op if it changes nothing, which happens when the client repeats a request
 * after a lost answer. Issues disappear when the corrected rows no longer cause them.
 */
export function correctImport(
  draft: FullImport,
  change: Change,
  language: IssueLanguage,
  correction: Correction,
): void {
  const { edits, deferred, reason } = correction;
  const deferrals = findDeferrals(draft.changes);
  const isKnown = deferred.every((id) => deferrals.get(id) === reason);
  if (isKnown && Object.values(edits).every(({ length }) => length === 0)) return;
  const before = countErrors(modelOf(draft, language));
  const model = tryEdits(draft, edits, language);
  const outcome = { errorCounts: { before, after: countErrors(model) }, version: draft.version + 1 };
  changeImport(draft, change, { kind: 'WORKBOOK', ...correction, ...outcome });
  keepModel(draft, language, model);
}

export function countErrors({ issues }: ImportModel): number {
  return issues.filter(({ severity }) => severity === 'ERROR' || severity === 'REVIEW_REQUIRED').length;
}
