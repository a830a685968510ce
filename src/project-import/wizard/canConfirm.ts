import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { isSeparateCopyValid, type SeparateCopy } from '../finish/isSeparateCopyValid.ts';

/** The user's decisions about an import before its approval. */
export interface Decisions {
  readonly warningsAcknowledged: boolean;
  readonly separateCopy: SeparateCopy;
}

/** Whether an import that isn't approved yet may enter the confirmation step, where `canApprove` decides. */
export function canConfirm(session: ImportSession, decisions: Decisions): boolean {
  const { summary, diff, warnings, reviewSummary } = session;
  const { errorCount, reviewRequiredCount = 0 } = summary.counts;
  const isSound =
    summary.valid && summary.canApply !== false && errorCount === 0 && reviewRequiredCount === 0;
  const isResolved = (summary.unresolvedAssignments ?? []).length === 0;
  const isReviewed = session.sourceType !== 'PDF_RECOGNITION' || reviewSummary?.canAcceptResult === true;
  const isNew = diff.canApply || isSeparateCopyValid(diff, decisions.separateCopy);
  const isAcknowledged = warnings.length === 0 || decisions.warningsAcknowledged;
  return isSound && isResolved && isReviewed && isNew && isAcknowledged;
}
