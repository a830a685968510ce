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

/** Once its project exists or it was cancelled, nothing about an import can be decided any more. */
export function requireOpen({ status }: ImportRecord): void {
  if (status === 'APPLIED' || status === 'CANCELLED') throw new Refusal(409, 'REVIEW_REVISION_STALE');
}

/** Adds a decision or correction. What was approved before is no longer what would be created. */
export function changeImport(draft: ImportRecord, change: Change, decision: ImportDecision): void {
  requireOpen(draft);
  const { userId, at } = change;
  draft.changes.push({ userId, at, ...decision });
  reviewAgain(draft, change);
}

/** Takes the last decision or correction back, as if it had never been made. */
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

/** Everything that changes an import raises its version. */
export function touchImport(draft: ImportRecord, { at }: Pick<Creation, 'at'>): void {
  draft.version += 1;
  draft.updatedAt = at;
}
