import type { Change } from '../Change.ts';
import { pairUnchanged } from '../plans/comparePlans.ts';
import { findActivePlan } from '../records/findPlan.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { applyCorrection } from './applyCorrection.ts';
import { joinTechnicalChange } from './joinTechnicalChange.ts';
import { logActivity } from './logActivity.ts';
import { supersedePlan } from './supersedePlan.ts';

/**
 * Puts a valid draft in force, in place of the owner's former plan. With `carryReason`, unchanged splices take over
 * their progress from the former plan.
 */
export function approvePlan(
  project: ProjectRecord,
  change: Change,
  draft: PlanRecord,
  carryReason: string | undefined,
): void {
  // The correction may still be refused, so it must be applied before anything else changes.
  if (draft.pendingCorrection !== null) applyCorrection(project, change, draft.pendingCorrection);
  const former = findActivePlan(project, draft.ownerId);
  draft.status = 'APPROVED';
  if (former !== undefined) {
    if (carryReason !== undefined) carryProgress(project, change, former, draft, carryReason);
    supersedePlan(project, change, former);
  }
  draft.pendingCorrection = null;
  // By approving the plan, the user has decided on every tube, so no reserve is a stand-in any more.
  draft.reserves = draft.reserves.map(({ isStandIn: _, ...reserve }) => reserve);
  draft.version += 1;
  draft.approvedAt = change.at;
  draft.updatedAt = change.at;
  const action = draft.ownerKind === 'Pop' ? 'POP_PLAN_APPROVED' : 'SPLICE_PLAN_APPROVED';
  const resetCompleted = countCompleted(former) - countCompleted(draft);
  const changes = { revision: draft.revision, resetCompleted };
  logActivity(project, change, action, draft.ownerKind, draft.ownerId, changes);
  joinTechnicalChange(project, change, draft);
}

function countCompleted(plan: PlanRecord | undefined): number {
  return plan?.assignments.filter(({ progress }) => progress.completed).length ?? 0;
}

function carryProgress(
  project: ProjectRecord,
  change: Change,
  former: PlanRecord,
  draft: PlanRecord,
  reason: string,
): void {
  let count = 0;
  for (const [splice, { id, progress }] of pairUnchanged(former.assignments, draft.assignments)) {
    splice.progress = { ...progress, version: 0, updatedAt: change.at };
    if (!progress.completed) continue;
    count += 1;
    splice.progress.completionSource = 'CARRIED';
    splice.progress.carriedFrom = {
      assignmentId: id,
      planId: former.id,
      confirmedAt: change.at,
      reason,
    };
  }
  if (count === 0) return;
  logActivity(project, change, 'SPLICE_COMPLETION_CARRIED', draft.ownerKind, draft.ownerId, {
    reason,
    count,
  });
}
