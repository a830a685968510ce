/*
 * Turns a stored splice into the answer that clients read, in one of two shapes. The kind of the
 * plan's owner picks the shape: a splice at a Pop ends at a position in a cassette, any other one
 * in a second tube. Both shapes share the same progress part, which also tells from which earlier
 * splice the progress was carried over. The store is needed only to name users; the rest comes
 * from the project.
 */
import type {
  CarrySource,
  MuffeSpliceAssignment,
  PopSpliceAssignment,
  SpliceProgress,
} from '../../src/core/contracts/splicePlans.ts';
import { found } from '../Refusal.ts';
import { findCable } from '../records/findCable.ts';
import { findAssignment, findPosition } from '../records/findPlan.ts';
import { nameCable } from '../records/nameCable.ts';
import type { AssignmentRecord, PlanRecord, SpliceProgressRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { userRef } from './people.ts';
import { tubeView } from './tubeView.ts';

/** The fibres of a cassette that belong to its positions A and B. */
export const fiberRanges = { A: { rezizFrom: 1, rezizTo: 12 }, B: { rezizFrom: 13, rezizTo: 24 } } as const;

/** A splice of a plan in any state. */
export function assignmentView(
  store: Store,
  project: ProjectRecord,
  plan: PlanRecord,
  assignment: AssignmentRecord,
): MuffeSpliceAssignment | PopSpliceAssignment {
  // Both functions take the same parameters, so the choice can be made once before the call. Any
  // owner other than a Pop is treated as a Muffe.
  const view = plan.ownerKind === 'Pop' ? popAssignmentView : muffeAssignmentView;
  return view(store, project, plan, assignment);
}

function muffeAssignmentView(
  store: Store,
  project: ProjectRecord,
  plan: PlanRecord,
  { id, sourceTubeId, targetTubeId, note, requiresKvzReady, progress }: AssignmentRecord,
): MuffeSpliceAssignment {
  // The owner's id is given out as `muffeId`, which holds only for plans of a Muffe. The target
  // tube may be null in the record, but this shape needs one, so it passes through `found`, while
  // the source tube is looked up directly.
  return {
    id,
    planId: plan.id,
    muffeId: plan.ownerId,
    note,
    source: splicedTubeView(project, sourceTubeId),
    target: splicedTubeView(project, found(targetTubeId)),
    progress: progressView(store, project, progress),
    requiresKvzReady,
  };
}

/**
 * Cables are looked up with `findCable` instead of directly in the project's map, and the name is
 * added to what the shared tube view returns.
 */
function splicedTubeView(project: ProjectRecord, tubeId: string) {
  const tube = found(project.tubes.get(tubeId));
  const cable = found(findCable(project, tube.cableId));
  return { ...tubeView(cable, tube), cableLabel: nameCable(cable) };
}

/**
 * A splice whose position can't be found is still shown: it gets `needsClarification`, a null
 * position and null for both ends of the fibre range. With a position, its code picks the range,
 * so code B gives `rezizFrom` 13 and `rezizTo` 24. The evs and the cassette are checked
 * separately, so either can be present without a position. The source tube and its cable, however,
 * must exist.
 */
export function popAssignmentView(
  store: Store,
  project: ProjectRecord,
  plan: PlanRecord,
  assignment: AssignmentRecord,
): PopSpliceAssignment {
  const { id, sourceTubeId, evsId, cassetteId, positionId, note, source, requiresKvzReady } = assignment;
  const tube = found(project.tubes.get(sourceTubeId));
  const cable = found(findCable(project, tube.cableId));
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
    source: source && {
      sourceDocumentId: source.documentId,
      sourcePage: source.page,
      sourceReference: source.reference,
      projectRevisionId: source.revisionId,
    },
    requiresKvzReady,
  };
}

/**
 * The carry fields are all null if the progress wasn't carried over. If it was, the id, the time
 * of confirmation and the reason come from this splice's own record, so they remain even when the
 * earlier splice is gone and `carrySource` is null.
 */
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

/**
 * Looks the earlier splice up again at each call, so its revision and completion time are the
 * current ones. At most one of `popId` and `muffeId` is set, depending on who owns the earlier
 * plan.
 */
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
