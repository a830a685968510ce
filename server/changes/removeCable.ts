import type { Change } from '../Change.ts';
import { nextVersion, Refusal } from '../Refusal.ts';
import { plansWithCable, splicesOf } from '../records/findPlan.ts';
import { findStaged } from '../records/findStaged.ts';
import type { WorkPoint } from '../records/findWorkObject.ts';
import type { CableRecord, MuffeRecord } from '../records/network.ts';
import { oppositePoint } from '../records/oppositePoint.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { RecordRef } from '../views/objectReference.ts';
import { reopenDirections } from './changeMuffe.ts';
import { logActivity } from './logActivity.ts';

/**
 * Removes a connection and its cable from the network, unless an approved plan uses the cable. The cable's record
 * is kept: its metres count as used, and earlier plans and reports refer to it.
 */
export function removeCable(
  project: ProjectRecord,
  cable: CableRecord,
  change: Change,
  version: number,
): void {
  nextVersion(cable.version, version);
  // A prepared technical change could never be applied without its cable.
  if (findStaged(project, cable.id) !== undefined) throw new Refusal(409, 'TECHNICAL_CHANGE_EXISTS');
  const plans = plansWithCable(project, cable.id);
  if (plans.some((plan) => plan.status === 'APPROVED')) throw new Refusal(409, 'CABLE_IN_APPROVED_PLAN');
  for (const plan of plans) {
    if (plan.status === 'DRAFT') dropFromPlan(plan, cable);
  }
  for (const { point } of cable.ends) {
    const muffe = project.muffen.get(point.id);
    if (muffe !== undefined) endDirection(muffe, change, cable);
  }
  for (const proposal of project.proposals.values()) {
    const tubeIds = [proposal.sourceTubeId, proposal.kind === 'PAIR' && proposal.targetTubeId];
    if (cable.tubeIds.some((tubeId) => tubeIds.includes(tubeId))) project.proposals.delete(proposal.id);
  }
  cable.updatedAt = change.at;
  project.cables.delete(cable.id);
  project.cablesOutside.set(cable.id, cable);
  logRemoval(project, change, cable, { kind: 'CableConnection', objectId: cable.id });
}

/** Removes the direction of a cable that no longer ends at the object. No-op for objects other than Muffen. */
export function removeDirection(
  project: ProjectRecord,
  change: Change,
  cable: CableRecord,
  point: WorkPoint,
): void {
  const muffe = project.muffen.get(point.id);
  if (muffe === undefined) return;
  endDirection(muffe, change, cable);
  logRemoval(project, change, cable, { kind: 'Muffe', objectId: muffe.id });
}

function endDirection(muffe: MuffeRecord, change: Change, cable: CableRecord): void {
  const target = oppositePoint(cable, muffe.id);
  const former = muffe.works.filter(({ cableId }) => cableId === cable.id);
  muffe.formerWorks.push(...former.map((direction) => ({ ...direction, target })));
  muffe.works = muffe.works.filter(({ cableId }) => cableId !== cable.id);
  muffe.updatedAt = change.at;
  reopenDirections(muffe);
}

function logRemoval(
  project: ProjectRecord,
  change: Change,
  { lineIdentifier, cableDesignation }: CableRecord,
  { kind, objectId }: RecordRef,
): void {
  const changes = { lineIdentifier, ...(cableDesignation && { cableDesignation }) };
  logActivity(project, change, 'CONNECTION_REMOVED', kind, objectId, changes);
}

/** Removes a cable from a plan, with its splices and reserves. */
export function dropFromPlan(plan: PlanRecord, cable: CableRecord): void {
  const splices = splicesOf(plan, cable);
  plan.cables = plan.cables.filter(({ cableId }) => cableId !== cable.id);
  plan.assignments = plan.assignments.filter((assignment) => !splices.includes(assignment));
  plan.reserves = plan.reserves.filter(({ tubeId }) => !cable.tubeIds.includes(tubeId));
  plan.version += 1;
}
