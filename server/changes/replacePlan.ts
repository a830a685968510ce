import type { Change } from '../Change.ts';
import { validatePlan } from '../plans/validatePlan.ts';
import { found, Refusal } from '../Refusal.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { approvePlan } from './approvePlan.ts';
import { completeDraft } from './completeDraft.ts';
import { createRevision } from './createRevision.ts';

/** Puts a changed copy in force in place of the approved plan. What has been done of its splices stays done. */
export function replacePlan(
  project: ProjectRecord,
  change: Change,
  plan: PlanRecord,
  edit: (copy: PlanRecord) => void,
): PlanRecord {
  const copy = createRevision(project, change, plan);
  for (const [index, splice] of copy.assignments.entries()) {
    splice.progress = structuredClone(found(plan.assignments[index]).progress);
  }
  // Whoever has seen only the former plan must not take this one for it.
  copy.version = plan.version;
  // Nobody has looked at the cables that came since.
  copy.knownCableIds = plan.knownCableIds;
  edit(copy);
  completeDraft(project, copy, change.newId);
  if (!validatePlan(project, copy).valid) throw new Refusal(409, 'RESERVE_ALLOCATION_PLAN_INVALID');
  approvePlan(project, change, copy, undefined);
  return copy;
}
