import type { PlanValidation } from '../../src/core/contracts/splicePlans.ts';
import { networkFor } from '../plans/networkFor.ts';
import { validatePlan } from '../plans/validatePlan.ts';
import { Refusal } from '../Refusal.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';

/**
 * Finds what a draft still lacks. A draft of a technical change is checked against the network after that change.
 */
export function validateDraft(project: ProjectRecord, draft: PlanRecord): PlanValidation {
  if (draft.status !== 'DRAFT') throw new Refusal(409, 'PLAN_IMMUTABLE');
  return validatePlan(networkFor(project, draft), draft);
}
