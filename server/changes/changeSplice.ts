/*
 * Records the progress of a single splice, from its start to its completion. Progress belongs to
 * the assignment in a plan, and only an approved plan accepts it. The log entry goes to the plan's
 * owner, with a different action for a PoP.
 */
import type { Change } from '../Change.ts';
import { nextVersion, Refusal } from '../Refusal.ts';
import type { AssignmentRecord, PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { logActivity } from './logActivity.ts';
import { writeFields } from './writeFields.ts';

/** Starting and completing a splice increment the same version. */
export function startSplice(
  project: ProjectRecord,
  plan: PlanRecord,
  assignment: AssignmentRecord,
  change: Change,
  version: number,
): void {
  checkActive(plan);
  const { progress } = assignment;
  progress.version = nextVersion(progress.version, version);
  // Only the start is written. Whether the splice is completed stays as it is.
  writeFields(progress, change, { startedAt: change.at });
  progress.updatedById = change.userId;
  logActivity(project, change, progressAction(plan), plan.ownerKind, plan.ownerId);
}

export function completeSplice(
  project: ProjectRecord,
  plan: PlanRecord,
  assignment: AssignmentRecord,
  change: Change,
  input: { readonly completed: boolean; readonly version: number },
): void {
  checkActive(plan);
  const { progress } = assignment;
  progress.version = nextVersion(progress.version, input.version);
  const changes = {
    assignmentId: assignment.id,
    ...writeFields(progress, change, { completed: input.completed }),
  };
  // Reopening a splice clears the time, so a splice that isn't completed has none.
  progress.completedAt = input.completed ? change.at : null;
  progress.updatedById = change.userId;
  // From here on the state counts as entered by a worker, even if it was carried over before. That
  // is why carriedFrom is cleared too, also when the splice is reopened.
  progress.completionSource = 'WORKER';
  progress.carriedFrom = null;
  logActivity(project, change, progressAction(plan), plan.ownerKind, plan.ownerId, changes);
}

function progressAction({ ownerKind }: PlanRecord) {
  return ownerKind === 'Pop' ? 'POP_SPLICE_PROGRESS_UPDATED' : 'SPLICE_PROGRESS_UPDATED';
}

function checkActive(plan: PlanRecord): void {
  if (plan.status !== 'APPROVED') throw new Refusal(409, 'PLAN_NOT_ACTIVE');
}
