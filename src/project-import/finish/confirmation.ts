import type { ImportDiff, ImportSession } from '../../core/contracts/projectImports.ts';
import { isSeparateCopyValid, type SeparateCopy } from './isSeparateCopyValid.ts';

interface Situation {
  readonly session: Pick<ImportSession, 'status' | 'summary' | 'warnings'>;
  readonly diff: ImportDiff;
  readonly warningsAcknowledged: boolean;
  readonly separateCopy: SeparateCopy;
  readonly isOnline: boolean;
  /** Whether a write to the import is in flight. */
  readonly isBusy: boolean;
  readonly isApplyInDoubt: boolean;
}

export function canApprove(situation: Situation): boolean {
  const { session, warningsAcknowledged, isOnline, isBusy } = situation;
  const isAcknowledged = session.warnings.length === 0 || warningsAcknowledged;
  return isOnline && !isBusy && !isApproved(session) && !isBlocked(situation) && isAcknowledged;
}

/**
 * Whether the project can be created: only after the approval, and not if an earlier attempt may have succeeded.
 */
export function canCreate(situation: Situation): boolean {
  const { session, isOnline, isBusy, isApplyInDoubt } = situation;
  return isOnline && !isBusy && isApproved(session) && !isApplyInDoubt && !isBlocked(situation);
}

export function isApproved({ status }: Pick<ImportSession, 'status'>): boolean {
  return status === 'APPROVED';
}

function isBlocked({ session, diff, separateCopy }: Situation): boolean {
  const { valid, counts, unresolvedAssignments = [] } = session.summary;
  const isSound = valid && counts.errorCount === 0 && unresolvedAssignments.length === 0;
  // The approval has already fixed the project's name, so matching projects no longer block it.
  const isPlaceFree = diff.canApply || isSeparateCopyValid(diff, separateCopy) || isApproved(session);
  return !isSound || !isPlaceFree;
}
