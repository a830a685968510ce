import type { PlanApprovalInput, PlanValidation } from '../../core/contracts/splicePlans.ts';
import { askForReason } from '../../editing/reason/isReason.ts';
import type { TextKey } from '../../translations/translate.ts';

/** The validation that the office has seen, and what it has confirmed. */
export interface Approval {
  readonly validation: PlanValidation | undefined;
  readonly confirmsReplacement: boolean;
  readonly acknowledgesReset: boolean;
  readonly carriesUnchanged: boolean;
  readonly carryReason: string;
}

export const nothingApproved: Approval = {
  validation: undefined,
  confirmsReplacement: false,
  acknowledgesReset: false,
  carriesUnchanged: false,
  carryReason: '',
};

/** Shows a new validation. Earlier confirmations don't apply to it. */
export function showValidation(approval: Approval, validation: PlanValidation | undefined): Approval {
  const canCarry = (validation?.comparison?.unchangedCompleted ?? 0) > 0;
  return withoutConsent({
    ...approval,
    validation,
    carriesUnchanged: approval.carriesUnchanged && canCarry,
  });
}

/**
 * Sets whether unchanged completed splices are carried over. If more completed work would be reopened than before,
 * the office has to confirm that again.
 */
export function chooseCarrying(approval: Approval, carriesUnchanged: boolean): Approval {
  const next = { ...approval, carriesUnchanged };
  return countReopened(next) > countReopened(approval) ? withoutConsent(next) : next;
}

/** Returns how many completed splices the approval would reopen. */
export function countReopened({ validation, carriesUnchanged }: Approval): number {
  if (!validation) return 0;
  return carriesUnchanged ? countChanged(validation) : validation.completedResetCount;
}

/** Returns how many completed splices the draft changes or removes. */
export function countChanged({ comparison, changedCompletedCount }: PlanValidation): number {
  return comparison?.changedCompleted ?? changedCompletedCount;
}

interface DraftPlan {
  readonly version: number;
  readonly technicalChangeId?: string | null | undefined;
}

/** Returns the text that explains what prevents the approval; undefined if nothing does. */
export function findObstacle({ technicalChangeId }: DraftPlan, approval: Approval): TextKey | undefined {
  const { validation, confirmsReplacement, acknowledgesReset, carriesUnchanged, carryReason } = approval;
  // A draft of a technical change can only be approved together with that change.
  if (technicalChangeId) return 'stage322.coordinated';
  if (!validation?.valid) return 'errors.PLAN_INVALID';
  if (validation.replacement && !confirmsReplacement) return 'planning.confirmFirst';
  if (validation.completedResetCount > 0 && !acknowledgesReset) return 'planning.confirmFirst';
  return carriesUnchanged ? askForReason(carryReason) : undefined;
}

/** Returns the body of the approval; undefined if something still prevents it. */
export function prepareApproval(plan: DraftPlan, approval: Approval): PlanApprovalInput | undefined {
  const { validation, confirmsReplacement, acknowledgesReset, carriesUnchanged, carryReason } = approval;
  if (!validation || findObstacle(plan, approval)) return undefined;
  return {
    version: plan.version,
    validationToken: validation.validationToken,
    confirmReplacement: confirmsReplacement,
    acknowledgeCompletedChanges: acknowledgesReset,
    carryUnchanged: carriesUnchanged,
    ...(carriesUnchanged && { carryReason }),
  };
}

function withoutConsent(approval: Approval): Approval {
  return { ...approval, confirmsReplacement: false, acknowledgesReset: false };
}
