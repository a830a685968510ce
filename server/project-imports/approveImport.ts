/*
 * Records the approval of a draft if the model hash and review revision sent by the user match the
 * present state. A closed, stale or objectionable import is refused before anything is written.
 * The approval keeps the hash, which applyImport compares with the model again before it creates
 * the project.
 */
import { canonicalJson } from '../../src/core/contracts/canonicalJson.ts';
import type { ImportModel } from '../../src/core/contracts/importModel.ts';
import type { ApprovalInput } from '../../src/core/contracts/projectImports.ts';
import type { Change } from '../Change.ts';
import { Refusal } from '../Refusal.ts';
import type { ImportApproval } from '../records/projectImports.ts';
import type { Records } from '../Store.ts';
import { requireOpen, touchImport } from './changeImport.ts';
import { hashModel } from './describeSession.ts';
import { findObjection } from './findObjection.ts';
import type { FullImport } from './modelOf.ts';
import { PlanReview } from './PlanReview.ts';

/** Approves an import in exactly the state that the user has seen. Repeating the same approval is a no-op. */
export function approveImport(
  records: Records,
  draft: FullImport,
  model: ImportModel,
  change: Change,
  { expectedReviewRevision, allowSeparateProjectCopy, ...input }: ApprovalInput,
): void {
  requireOpen(draft);
  const { source, changes } = draft;
  // Only PDF imports have a revision. For the others it is undefined, so a request that states one
  // counts as stale.
  const revision = source.kind === 'PDF' ? new PlanReview(changes).revision : undefined;
  const isSeen = input.normalizedModelHash === hashModel(model) && expectedReviewRevision === revision;
  const approval: ImportApproval = {
    warningsAcknowledged: input.warningsAcknowledged,
    targetPlanStatus: input.targetPlanStatus,
    projectName: (allowSeparateProjectCopy && input.projectName) ?? null,
    modelHash: input.normalizedModelHash,
  };
  const isApproved = draft.status === 'APPROVED';
  // Returns before touchImport, so a repeated approval doesn't raise the version.
  if (isSeen && isApproved && canonicalJson(approval) === canonicalJson(draft.approval)) return;
  // An approved import also ends up here if the new approval differs, for example in the
  // acknowledged warnings. It isn't overwritten; the approval has to be withdrawn by another
  // change first.
  if (!isSeen || isApproved) throw new Refusal(409, 'REVIEW_REVISION_STALE');
  const objection = findObjection(records, draft, model, approval);
  if (objection !== undefined) throw new Refusal(409, objection);
  draft.status = 'APPROVED';
  draft.approval = approval;
  draft.failureReason = null;
  touchImport(draft, change);
}
