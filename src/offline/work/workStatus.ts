import type { WorkObject, WorkStatus } from '../../core/contracts/work.ts';
import { blockingCode } from './blockingCode.ts';
import { hasBegun } from './objectState.ts';
import type { ObjectRemainingWork, RemainingWorkItem } from './remainingWork.ts';

/**
 * Whether an object needs attention, judged without its snapshot: its status is "BLOCKED", its plan needs a review,
 * or one of its splices is blocked.
 */
export function needsAttention(object: WorkObject): boolean {
  const isHeldUp = object.assignments?.some(
    (assignment) => !assignment.progress.completed && blockingCode(assignment),
  );
  return isHeldUp || objectWorkStatus(object) === 'BLOCKED';
}

export function objectWorkStatus(object: WorkObject): WorkStatus {
  if (object.planNeedsReview) return 'BLOCKED';
  if (object.status !== 'NEEDS_REVIEW') return object.status;
  return hasBegun(object) ? 'ACTIVE' : 'NOT_STARTED';
}

export function remainingWorkStatus({ object, warnings }: ObjectRemainingWork): WorkStatus {
  return warnings.some(isBlockingWarning) ? 'BLOCKED' : objectWorkStatus(object);
}

/** Whether the warning is only about missing markers or labels, which are shown but block no work. */
export function isMarkerWarning({ category, label, reason }: RemainingWorkItem): boolean {
  return (
    (category === 'MARKERS' && !reason) ||
    label === 'issueCodes.CABLE_LENGTH_MISSING' ||
    label === 'issueCodes.CABLE_LABEL_MISSING'
  );
}

export function isBlockingWarning(item: RemainingWorkItem): boolean {
  if (isMarkerWarning(item)) return false;
  return (
    item.label === 'compactWork.planReview' || item.label.startsWith('issueCodes.') || Boolean(item.reason)
  );
}
