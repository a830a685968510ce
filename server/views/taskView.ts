/*
 * Presents one assignment of a plan as a task, with its location, tubes, EVS position and progress
 * nested the way the SpliceTask contract expects. The plan's owner id decides whether the location
 * is a closure with its Schacht or a POP. Tubes are resolved down to their cable and the points it
 * reaches.
 */
import type { SpliceTask } from '../../src/core/contracts/spliceTasks.ts';
import { found } from '../Refusal.ts';
import { findPosition } from '../records/findPlan.ts';
import type { AssignmentRecord, PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { reachedPoints } from '../records/reachedPoints.ts';

/** A splice of an approved plan as a task. */
export function taskView(project: ProjectRecord, plan: PlanRecord, assignment: AssignmentRecord): SpliceTask {
  const { id, sourceTubeId, targetTubeId, progress } = assignment;
  const { version, completed, startedAt, updatedAt } = progress;
  // The owner id is looked up among both closures and POPs. The lookup that finds nothing leaves
  // undefined, which later becomes a null muffeId or popId.
  const muffe = project.muffen.get(plan.ownerId);
  // The Schacht is looked up only if there is a closure, so a plan of a POP doesn't fail here.
  const schacht = muffe && found(project.schachts.get(muffe.schachtId));
  const pop = project.pops.get(plan.ownerId);
  const { evs, cassette, position } = findPosition(project, assignment);
  return {
    id,
    planId: plan.id,
    plan: {
      id: plan.id,
      muffe: muffe &&
        schacht && {
          designation: muffe.designation,
          schacht: { number: schacht.number, address: schacht.address },
        },
      pop: pop && { designation: pop.designation },
    },
    muffeId: muffe?.id ?? null,
    popId: pop?.id ?? null,
    targetKind: 'TUBE',
    sourceTube: tubeView(project, sourceTubeId),
    targetTube: targetTubeId === null ? null : tubeView(project, targetTubeId),
    evs: evs ? { number: evs.number } : null,
    cassette: cassette ? { number: cassette.number } : null,
    position: position ? { code: position.code } : null,
    progress: { version, completed, startedAt, updatedAt },
  };
}

/**
 * Meant for tubes that have to exist: both the tube and its cable go through found. A target tube
 * may be null, so the caller checks for that before calling.
 */
function tubeView(project: ProjectRecord, tubeId: string) {
  const { number, rezizCount, cableId } = found(project.tubes.get(tubeId));
  const cable = found(project.cables.get(cableId));
  const { cableDesignation, lineIdentifier, origin } = cable;
  const connection = { cableDesignation, lineIdentifier, origin, ...reachedPoints(cable) };
  return { number, rezizCount, connection };
}
