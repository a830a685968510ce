import type { PlanValidation } from '../../src/core/contracts/splicePlans.ts';
import type { Change } from '../Change.ts';
import { validatePlan } from '../plans/validatePlan.ts';
import { found, Refusal } from '../Refusal.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { rerouteCable } from './rerouteCable.ts';

/** What a draft still lacks. One of a technical change has to fit the network as the change will leave it. */
export function validateDraft(project: ProjectRecord, change: Change, draft: PlanRecord): PlanValidation {
  if (draft.status !== 'DRAFT') throw new Refusal(409, 'PLAN_IMMUTABLE');
  const staged = project.technicalChanges.get(draft.technicalChangeId ?? '');
  if (staged === undefined) return validatePlan(project, draft);
  const future = structuredClone(project);
  rerouteCable(future, change, staged);
  return validatePlan(future, found(future.plans.get(draft.id)));
}
