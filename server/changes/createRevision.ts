/*
 * Starts a new revision of a splice plan as a draft beside the existing plan, which itself stays
 * unchanged. Approval, confirmation and progress are reset, while the planned splices and reserves
 * are carried over under new ids. The caller can state a purpose, which links the draft to a
 * technical change or a pending correction.
 */
import type { Change } from '../Change.ts';
import { Refusal } from '../Refusal.ts';
import { cablesAt } from '../records/cablesAt.ts';
import type { AssignmentRecord, PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { logActivity } from './logActivity.ts';
import { openProgress } from './openProgress.ts';

/** Copies a plan into a draft that will replace it. An owner has at most one draft. */
export function createRevision(
  project: ProjectRecord,
  change: Change,
  plan: PlanRecord,
  purpose: Partial<Pick<PlanRecord, 'technicalChangeId' | 'pendingCorrection'>> = {},
): PlanRecord {
  // The given plan must be stored in the project: the highest revision is taken from this list,
  // which would otherwise lack it.
  const revisions = [...project.plans.values()].filter(({ ownerId }) => ownerId === plan.ownerId);
  if (revisions.some(({ status }) => status === 'DRAFT')) throw new Refusal(409, 'PLAN_DRAFT_EXISTS');
  // Order matters: the clone comes first, the resets override it, and the purpose then overrides
  // the two nulls. The revision follows the owner's highest, not the copied plan's: copying
  // revision 2 while 3 exists gives 4. The known cables are read afresh, so they include those
  // connected since the plan was made.
  const draft: PlanRecord = {
    ...structuredClone(plan),
    id: change.newId(),
    revision: Math.max(...revisions.map(({ revision }) => revision)) + 1,
    createdAt: change.at,
    updatedAt: change.at,
    approvedAt: null,
    replacesPlanId: plan.id,
    status: 'DRAFT',
    version: 0,
    distributionConfirmed: false,
    knownCableIds: cablesAt(project, plan.ownerId).map(({ id }) => id),
    technicalChangeId: null,
    pendingCorrection: null,
    ...purpose,
    assignments: plan.assignments.map((assignment) => copyOpen(change, assignment)),
    reserves: plan.reserves.map((reserve) => ({ ...reserve, id: change.newId() })),
  };
  project.plans.set(draft.id, draft);
  const action = plan.ownerKind === 'Pop' ? 'POP_PLAN_REVISION_CREATED' : 'SPLICE_PLAN_REVISION_CREATED';
  logActivity(project, change, action, plan.ownerKind, plan.ownerId, { revision: draft.revision });
  return draft;
}

/** Copies a splice without its progress, since nobody has worked on the draft. */
function copyOpen(change: Change, assignment: AssignmentRecord): AssignmentRecord {
  // The tubes and the position stay as planned. The new id keeps the draft's splice distinct from
  // the one it was copied from.
  return {
    ...assignment,
    id: change.newId(),
    progress: openProgress(change.at),
  };
}
