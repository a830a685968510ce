/*
 * Turns the assignments of a plan into the flat work items that crews see. Each item joins data
 * from the project's tubes, cables and EVS positions with the assignment's own progress. The
 * cabinet behind a splice is looked up once per item and then used for both the blocking reason
 * and the offline dependencies. Data that can't be found becomes null instead of stopping the
 * whole list.
 */
import type { WorkAssignment } from '../../src/core/contracts/work.ts';
import { findKvzBehind } from '../records/findKvzBehind.ts';
import { findActivePlan, findPosition } from '../records/findPlan.ts';
import { nameCable } from '../records/nameCable.ts';
import { planSignature } from '../records/planSignature.ts';
import type { AssignmentRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { userRef } from './people.ts';
import { isKvzReady } from './progressOf.ts';

/** The splices of the approved plan of a Muffe or a POP, as crews see them. */
export function spliceViews(store: Store, project: ProjectRecord, ownerId: string): WorkAssignment[] {
  const plan = findActivePlan(project, ownerId);
  if (plan === undefined) return [];
  // Computed once, because all splices of the plan carry the same identity. It ties the offline
  // data to the exact version and signature of the plan.
  const identity = { id: plan.id, version: plan.version, signature: planSignature(plan) };
  return plan.assignments.map((assignment) => {
    const kvzId = findKvzBehind(project, plan, assignment);
    const { progress } = assignment;
    return {
      id: assignment.id,
      kind: plan.ownerKind === 'Pop' ? 'POP_EVS_SPLICE' : 'MUFFE_SPLICE',
      plan: { id: plan.id, status: plan.status },
      ...tubeView(project, 'source', assignment.sourceTubeId),
      ...tubeView(project, 'target', assignment.targetTubeId),
      fibers: project.tubes.get(assignment.sourceTubeId)?.rezizCount ?? null,
      ...evsView(project, assignment),
      progress: {
        completed: progress.completed,
        startedAt: progress.startedAt,
        version: progress.version,
        updatedAt: progress.updatedAt,
        updatedBy: userRef(store, progress.updatedById),
      },
      blocked: blockOf(project, assignment, kvzId),
      offline: {
        objectId: ownerId,
        plan: identity,
        dependencyKvzIds: kvzId === undefined ? [] : [kvzId],
      },
    };
  });
}

/** Why a splice can't start yet: its cabinet isn't ready, or isn't known. */
function blockOf(
  project: ProjectRecord,
  { requiresKvzReady, progress }: AssignmentRecord,
  kvzId: string | undefined,
): string | null {
  // A splice that doesn't depend on a cabinet is never blocked, and a completed one stays
  // unblocked even if its cabinet isn't ready.
  if (!requiresKvzReady || progress.completed) return null;
  const kvz = project.kvz.get(kvzId ?? '');
  // An unknown cabinet blocks the splice too, with a code of its own, so that a missing record
  // isn't taken for a ready cabinet.
  if (kvz === undefined) return 'WORK_DEPENDENCY_UNKNOWN';
  return isKvzReady(kvz) ? null : 'WORK_KVZ_NOT_READY';
}

/**
 * The side becomes part of the keys: 'source' gives sourceCableId, sourceCable and sourceTube.
 * This lets the caller spread both sides into one object without one overwriting the other.
 */
function tubeView(project: ProjectRecord, side: 'source' | 'target', tubeId: string | null) {
  const tube = project.tubes.get(tubeId ?? '');
  const cable = project.cables.get(tube?.cableId ?? '');
  return {
    [`${side}CableId`]: cable?.id ?? null,
    [`${side}Cable`]: cable ? nameCable(cable) : null,
    [`${side}Tube`]: tube?.number ?? null,
  };
}

function evsView(project: ProjectRecord, assignment: AssignmentRecord) {
  const { evs, cassette, position } = findPosition(project, assignment);
  // Code A stands for fibers 1–12, any other code for 13–24. Without a position, range stays
  // undefined and is returned as null.
  const range = position && (position.code === 'A' ? '1–12' : '13–24');
  return {
    evs: evs?.number ?? null,
    cassette: cassette?.number ?? null,
    position: position?.code ?? null,
    rezizRange: range ?? null,
  };
}
