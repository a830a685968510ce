import type { Change, Creation } from '../Change.ts';
import { Refusal } from '../Refusal.ts';
import type { ImportDecision, ImportRecord, ImportSource } from '../records/projectImports.ts';
import type { Records } from '../Store.ts';

export function addImport(
  records: Records,
  companyId: string,
  { at, userId, newId }: Change,
  source: ImportSource,
): ImportRecord {
  const draft: ImportRecord = {
    id: newId(),
    companyId,
    createdAt: at,
    createdById: userId,
    updatedAt: at,
    version: 1,
    source,
    changes: [],
    status: 'REVIEW',
    approval: null,
    applied: null,
    failureReason: null,
  };
  records.imports.set(draft.id, draft);
  return draft;
}

/** Refuses decisions about an import whose project already exists or that was cancelled. */
export function requireOpen({ status }: ImportRecord): void {
  if (status === 'APPLIED' || status === 'CANCELLED') throw new Refusal(409, 'REVIEW_REVISION_STALE');
}

/** Adds a decision or correction. Withdraws the approval, which was given for another state. */
export function changeImport(draft: ImportRecord, change: Change, decision: ImportDecision): void {
  requireOpen(draft);
  const { userId, at } = change;
  draft.changes.push({ userId, at, ...decision });
  reviewAgain(draft, change);
}

/** Removes the last decision or correction, also from the history. */
export function dropLastChange(draft: ImportRecord, change: Change): void {
  requireOpen(draft);
  draft.changes.pop();
  reviewAgain(draft, change);
}

function reviewAgain(draft: ImportRecord, change: Change): void {
  draft.status = 'REVIEW';
  draft.approval = null;
  draft.failureReason = null;
  touchImport(draft, change);
}

/** Increments the version of an import. Required for every change of an import. */
export function touchImport(draft: ImportRecord, { at }: Pick<Creation, 'at'>): void {
  draft.version += 1;
  draft.updatedAt = at;
}
