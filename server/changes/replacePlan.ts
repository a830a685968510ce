import type { Change } from '../Change.ts';
import { validatePlan } from '../plans/validatePlan.ts';
import { found, Refusal } from '../Refusal.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { approvePlan } from './approvePlan.ts';
import { completeDraft } from './completeDraft.ts';
import { createRevision } from './createRevision.ts';

/** Replaces an approved plan with a changed copy, which is approved immediately. Splices keep their progress. */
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
  // Continue the former plan's version, so that requests based on that plan are refused as stale.
  copy.version = plan.version;
  // Cables that were connected since the former plan still have to be reviewed.
  copy.knownCableIds = plan.knownCableIds;
  edit(copy);
  completeDraft(project, copy, change.newId);
  if (!validatePlan(project, copy).valid) throw new Refusal(409, 'RESERVE_ALLOCATION_PLAN_INVALID');
  approvePlan(project, change, copy, undefined);
  return copy;
}
