/*
 * Guards the approval of a single draft. It checks the draft's state and version first, then
 * validates it afresh and compares the result with what the user saw and confirmed. `approvePlan`
 * runs only when nothing objects.
 */
import type { PlanApprovalInput, PlanValidation } from '../../src/core/contracts/splicePlans.ts';
import type { Change } from '../Change.ts';
import { validatePlan } from '../plans/validatePlan.ts';
import { nextVersion, Refusal } from '../Refusal.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { approvePlan } from './approvePlan.ts';

/**
 * Approves a draft that hasn't changed since it was checked. The user must have confirmed the effects on the former
 * plan.
 */
export function approveDraft(
  project: ProjectRecord,
  change: Change,
  draft: PlanRecord,
  input: PlanApprovalInput,
): void {
  if (draft.status !== 'DRAFT') throw new Refusal(409, 'PLAN_IMMUTABLE');
  nextVersion(draft.version, input.version);
  // Such a draft is approved together with the others of its technical change, after the cable is
  // rerouted.
  if (draft.technicalChangeId !== null) throw new Refusal(409, 'COORDINATED_CHANGE_REQUIRED');
  const objection = findObjection(validatePlan(project, draft), input);
  if (objection !== undefined) throw new Refusal(409, objection);
  const { carryUnchanged, carryReason } = input;
  if (carryUnchanged && carryReason === undefined) throw new Refusal(400, 'VALIDATION_ERROR');
  approvePlan(project, change, draft, carryUnchanged ? carryReason : undefined);
}

function findObjection(validation: PlanValidation, input: PlanApprovalInput): string | undefined {
  // The token comes first: if it differs, the user's confirmations refer to an outdated result.
  if (validation.validationToken !== input.validationToken) return 'STALE_WRITE';
  if (!validation.valid) return 'PLAN_INVALID';
  if (validation.replacement && !input.confirmReplacement) return 'PLAN_REPLACEMENT_CONFIRMATION_REQUIRED';
  // Carrying progress over spares unchanged splices. If 2 completed splices are unchanged and none
  // changed, the count is 0 with carrying and 2 without, and only the latter needs an
  // acknowledgement.
  const reset = input.carryUnchanged ? validation.changedCompletedCount : validation.completedResetCount;
  return reset > 0 && !input.acknowledgeCompletedChanges ? 'COMPLETED_WORK_CONFIRMATION_REQUIRED' : undefined;
}
