/*
 * Condenses an import record into an entry for the list of drafts. Name, stage and counts come
 * from the model, which is built from the record's source and changes; a partial PDF gets its file
 * name and zero counts without a model being built. What the user may do with the draft depends on
 * its status alone.
 */
import type { DraftStage, ProjectImportDraft } from '../../src/core/contracts/projectImports.ts';
import type { ImportRecord } from '../records/projectImports.ts';
import { countModel } from './countModel.ts';
import { modelOf } from './modelOf.ts';
import { PlanReview } from './PlanReview.ts';
import type { IssueLanguage } from './writeIssue.ts';

/** Describes an import for the list of drafts. */
export function describeDraft(draft: ImportRecord, language: IssueLanguage): ProjectImportDraft {
  const { status, source, applied } = draft;
  // A failed import counts as open and can still be resumed or cancelled. A cancelled one can only
  // be deleted.
  const isOpen = status !== 'APPLIED' && status !== 'CANCELLED';
  return {
    sessionId: draft.id,
    sourceFilename: source.fileName,
    createdAt: draft.createdAt,
    updatedAt: draft.updatedAt,
    ...summarize(draft, language),
    canResume: isOpen,
    canCancel: isOpen,
    canDelete: status !== 'APPLIED',
    projectId: applied?.projectId,
  };
}

type Summary = Pick<
  ProjectImportDraft,
  'projectName' | 'displayStage' | 'errorCount' | 'warningCount' | 'counts'
>;

function summarize(draft: ImportRecord, language: IssueLanguage): Summary {
  const { source, changes, approval } = draft;
  // Cuts off only the last extension: `plan.v2.xlsx` becomes `plan.v2`.
  const fileTitle = source.fileName.replace(/\.\w+$/, '');
  if (source.kind === 'PARTIAL_PDF') {
    return {
      projectName: fileTitle,
      displayStage: stageOf(draft, false),
      errorCount: 0,
      warningCount: 0,
      counts: { kvzs: 0, muffes: 0 },
    };
  }
  // The check above narrows the type of `source` but not that of `draft`, so the narrowed source
  // is put back in explicitly.
  const model = modelOf({ ...draft, source }, language);
  const { errorCount, reviewRequiredCount = 0, warningCount, kvzs, muffes } = countModel(model);
  // A dash stands for a project without a name; the file's title is then shown, unless an approval
  // has set a name.
  const hasName = model.project.name !== '—';
  // Only a PDF also needs its plan review completed; other sources are ready once no errors or
  // required reviews remain.
  const isReviewed = source.kind !== 'PDF' || new PlanReview(changes).isComplete;
  return {
    projectName: approval?.projectName ?? (hasName ? model.project.name : fileTitle),
    displayStage: stageOf(draft, errorCount + reviewRequiredCount === 0 && isReviewed),
    errorCount,
    warningCount,
    counts: { kvzs, muffes },
  };
}

/**
 * Has no entry for `REVIEW`, whose stage `stageOf` works out from the draft's progress.
 */
const stageByStatus = {
  APPROVED: 'READY_TO_IMPORT',
  APPLIED: 'IMPORTED',
  FAILED: 'FAILED',
  CANCELLED: 'CANCELLED',
} as const;

function stageOf({ status, source, changes }: ImportRecord, isReady: boolean): DraftStage {
  if (status !== 'REVIEW') return stageByStatus[status];
  // Checked before the changes, so that a draft with edits and nothing left to mend is shown as
  // ready, not as in progress.
  if (isReady) return 'READY_TO_IMPORT';
  if (changes.length > 0) return 'IN_PROGRESS';
  return source.kind === 'PARTIAL_PDF' ? 'UPLOADED' : 'NEEDS_REVIEW';
}
