/*
 * Turns an approved import into a stored project and writes the outcome onto the draft. The draft
 * has to pass three gates in order: not applied yet, approved, and still equal to the approved
 * model without a new objection. A refusal after the second gate withdraws the approval before it
 * is thrown, so callers must keep the changes to the draft even if they get an error.
 */
import type { ImportModel } from '../../src/core/contracts/importModel.ts';
import type { ApplyResult } from '../../src/core/contracts/projectImports.ts';
import type { Change } from '../Change.ts';
import { Refusal } from '../Refusal.ts';
import type { ImportRecord } from '../records/projectImports.ts';
import type { Records } from '../Store.ts';
import { touchImport } from './changeImport.ts';
import { countCreated, createImported } from './createImported.ts';
import { hashModel } from './describeSession.ts';
import { findObjection } from './findObjection.ts';
import type { FullImport } from './modelOf.ts';
import { RefusedRecord } from './RefusedRecord.ts';
import { type IssueLanguage, writeIssue } from './writeIssue.ts';

/**
 * Creates the project of an approved import. Idempotent: a repeated request returns the same project. If the import
 * is refused, no project is created, and the import has to be approved again.
 */
export function applyImport(
  records: Records,
  draft: FullImport,
  model: ImportModel,
  change: Change,
  language: IssueLanguage,
): ApplyResult {
  // Has to come first: an applied draft no longer has the status APPROVED, so the next check would
  // refuse a repeated request.
  if (draft.applied !== null) return { applied: true, ...draft.applied, idempotent: true };
  const { approval } = draft;
  if (draft.status !== 'APPROVED' || approval === null) throw new Refusal(409, 'IMPORT_APPROVAL_REQUIRED');
  const isChanged = hashModel(model) !== approval.modelHash;
  // A changed model is refused without looking for other objections, since the approval was given
  // for another hash.
  const objection = isChanged
    ? 'APPROVAL_SNAPSHOT_INVALIDATED'
    : findObjection(records, draft, model, approval);
  if (objection !== undefined) {
    endApproval(draft, change, 'REVIEW', null);
    throw new Refusal(409, objection);
  }
  try {
    const project = createImported(draft.companyId, change, model, approval, language);
    // Stored only after creation has succeeded, so a refusal thrown by createImported leaves no
    // project behind.
    records.projects.set(project.id, project);
    draft.applied = { projectId: project.id, counts: countCreated(project, model) };
    draft.status = 'APPLIED';
    touchImport(draft, change);
    return { applied: true, ...draft.applied, idempotent: false };
  } catch (error) {
    // Only refusals mark the import as FAILED. Other errors pass through and leave its status and
    // approval untouched.
    if (!(error instanceof Refusal)) throw error;
    endApproval(draft, change, 'FAILED', describeRefusal(error, language));
    throw new Refusal(409, 'IMPORT_VALIDATION_FAILED');
  }
}

function endApproval(
  draft: ImportRecord,
  change: Change,
  status: 'REVIEW' | 'FAILED',
  reason: string | null,
): void {
  draft.status = status;
  draft.approval = null;
  draft.failureReason = reason;
  touchImport(draft, change);
}

function describeRefusal(refusal: Refusal, language: IssueLanguage): string {
  // A refusal without lineage gives two undefined values here, and the message is then written
  // without a place. Sheet and row are used only together.
  const { sheet, rowNumber } = refusal instanceof RefusedRecord ? refusal.lineage : {};
  const place = sheet !== undefined && rowNumber !== undefined ? { sheet, rows: [rowNumber] } : undefined;
  return writeIssue(language, 'RECORD_REFUSED', { code: refusal.code }, place);
}
