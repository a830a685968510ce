import type { Change } from '../Change.ts';
import { nextVersion, Refusal } from '../Refusal.ts';
import { findDraft } from '../records/findPlan.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { logActivity } from './logActivity.ts';
import { supersedePlan } from './supersedePlan.ts';

/**
 * Withdraws the plan in force without a successor. Its completed work stays recorded. Refused while a technical
 * change is prepared, since its draft is to replace this plan.
 */
export function withdrawPlan(
  project: ProjectRecord,
  plan: PlanRecord,
  change: Change,
  version: number,
): void {
  if (plan.status !== 'APPROVED') throw new Refusal(409, 'PLAN_NOT_ACTIVE');
  nextVersion(plan.version, version);
  if (findDraft(project, plan.ownerId)?.technicalChangeId != null) {
    throw new Refusal(409, 'TECHNICAL_CHANGE_EXISTS');
  }
  supersedePlan(project, change, plan);
  const action = plan.ownerKind === 'Pop' ? 'POP_PLAN_WITHDRAWN' : 'SPLICE_PLAN_WITHDRAWN';
  logActivity(project, change, action, plan.ownerKind, plan.ownerId, { planId: plan.id });
}
