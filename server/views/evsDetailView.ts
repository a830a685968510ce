import type {
  CarrySource,
  EvsDetail,
  PopSpliceAssignment,
  SpliceProgress,
} from '../../src/core/contracts/splicePlans.ts';
import { found } from '../Refusal.ts';
import { findAssignment, findPosition } from '../records/findPlan.ts';
import type { EvsRecord } from '../records/network.ts';
import type { AssignmentRecord, PlanRecord, SpliceProgressRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { userRef } from './people.ts';
import { evsView } from './popView.ts';

/** Where the two halves of a cassette lie in its fibres. */
export const fiberRanges = { A: { rezizFrom: 1, rezizTo: 12 }, B: { rezizFrom: 13, rezizTo: 24 } } as const;

/** An EVS with what a plan splices onto it. */
export function evsDetailView(
  store: Store,
  project: ProjectRecord,
  evs: EvsRecord,
  plan: PlanRecord | undefined,
): EvsDetail {
  const assignments = (plan?.assignments ?? [])
    .filter(({ evsId }) => evsId === evs.id)
    .map((assignment) => popAssignmentView(store, project, found(plan), assignment));
  return {
    ...evsView(project, evs),
    cassettes: evs.cassettes.map(({ id, number, positions }) => ({
      id,
      number,
      positions: positions.map((position) => ({
        ...position,
        ...fiberRanges[position.code],
        assignment: assignments.find(({ positionId }) => positionId === position.id) ?? null,
      })),
    })),
    needsClarification: assignments.filter(({ needsClarification }) => needsClarification),
  };
}

/** A splice of a POP's plan. */
function popAssignmentView(
  store: Store,
  project: ProjectRecord,
  plan: PlanRecord,
  assignment: AssignmentRecord,
): PopSpliceAssignment {
  const { id, sourceTubeId, evsId, cassetteId, positionId, note, requiresKvzReady } = assignment;
  const tube = found(project.tubes.get(sourceTubeId));
  const cable = found(project.cables.get(tube.cableId));
  const { evs, cassette, position } = findPosition(project, assignment);
  return {
    id,
    planId: plan.id,
    popId: plan.ownerId,
    sourceTubeId,
    evsId,
    cassetteId,
    positionId,
    note,
    needsClarification: position === undefined,
    ...(position ? fiberRanges[position.code] : { rezizFrom: null, rezizTo: null }),
    sourceTube: { id: tube.id, number: tube.number, connectionId: cable.id, rezizCount: tube.rezizCount },
    cable: {
      id: cable.id,
      cableDesignation: cable.cableDesignation,
      lineIdentifier: cable.lineIdentifier,
      rezizCount: cable.rezizCount,
    },
    evs: evs ? { id: evs.id, number: evs.number } : null,
    cassette: cassette ? { id: cassette.id, number: cassette.number } : null,
    position: position ?? null,
    progress: progressView(store, project, assignment.progress),
    source: null,
    requiresKvzReady,
  };
}

function progressView(store: Store, project: ProjectRecord, progress: SpliceProgressRecord): SpliceProgress {
  const { completed, version, completionSource, completedAt, updatedAt, updatedById, carriedFrom } = progress;
  return {
    completed,
    version,
    completionSource,
    completedAt,
    updatedAt,
    updatedBy: userRef(store, updatedById),
    carriedFromId: carriedFrom?.assignmentId ?? null,
    carryConfirmedAt: carriedFrom?.confirmedAt ?? null,
    carryReason: carriedFrom?.reason ?? null,
    carrySource: carriedFrom && carrySource(store, project, carriedFrom.assignmentId),
  };
}

function carrySource(store: Store, project: ProjectRecord, assignmentId: string): CarrySource | null {
  const source = findAssignment(project, assignmentId);
  if (source === undefined) return null;
  const { plan, assignment } = source;
  return {
    assignmentId,
    planId: plan.id,
    revision: plan.revision,
    popId: plan.ownerKind === 'Pop' ? plan.ownerId : null,
    muffeId: plan.ownerKind === 'Muffe' ? plan.ownerId : null,
    completedAt: assignment.progress.completedAt,
    completedBy: userRef(store, assignment.progress.updatedById),
  };
}
