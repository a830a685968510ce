import type { PlanApprovalInput, PlanValidation } from '../../core/contracts/splicePlans.ts';
import { askForReason } from '../../editing/reason/isReason.ts';
import type { TextKey } from '../../translations/translate.ts';

/** What the office has been shown of a draft, and what it has agreed to. */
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

/** Nobody has agreed to what a new validation says. */
export function showValidation(approval: Approval, validation: PlanValidation | undefined): Approval {
  const canCarry = (validation?.comparison?.unchangedCompleted ?? 0) > 0;
  return withoutConsent({
    ...approval,
    validation,
    carriesUnchanged: approval.carriesUnchanged && canCarry,
  });
}

/** Where more finished work would start anew than was agreed to, that has to be agreed to once more. */
export function chooseCarrying(approval: Approval, carriesUnchanged: boolean): Approval {
  const next = { ...approval, carriesUnchanged };
  return countReopened(next) > countReopened(approval) ? withoutConsent(next) : next;
}

/** How many finished splices would be open again. */
export function countReopened({ validation, carriesUnchanged }: Approval): number {
  if (!validation) return 0;
  return carriesUnchanged ? countChanged(validation) : validation.completedResetCount;
}

/** The finished splices that the draft changes or leaves out. */
export function countChanged({ comparison, changedCompletedCount }: PlanValidation): number {
  return comparison?.changedCompleted ?? changedCompletedCount;
}

interface DraftPlan {
  readonly version: number;
  readonly technicalChangeId?: string | null | undefined;
}

/** The text that says what still stands in the way of approval. */
export function findObstacle({ technicalChangeId }: DraftPlan, approval: Approval): TextKey | undefined {
  const { validation, confirmsReplacement, acknowledgesReset, carriesUnchanged, carryReason } = approval;
  // Such a draft is approved together with its technical change.
  if (technicalChangeId) return 'stage322.coordinated';
  if (!validation?.valid) return 'errors.PLAN_INVALID';
  if (validation.replacement && !confirmsReplacement) return 'planning.confirmFirst';
  if (validation.completedResetCount > 0 && !acknowledgesReset) return 'planning.confirmFirst';
  return carriesUnchanged ? askForReason(carryReason) : undefined;
}

/** What approval sends; nothing while something still stands in its way. */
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
