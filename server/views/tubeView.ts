/*
 * Describes the tubes of a cable, either alone or with the way plans use them. plannedTubeViews
 * looks at one given plan and labels each tube, while allocationsView goes through the approved
 * plans and lists tube numbers per plan. Both compare the cable's own tubes with the tube ids
 * found in the plan's splices and reserves.
 */
import type { CableAllocations, CableTube } from '../../src/core/contracts/cables.ts';
import { found } from '../Refusal.ts';
import { plansWithCable, splicesOf } from '../records/findPlan.ts';
import type { CableRecord, TubeRecord } from '../records/network.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { describePoint } from './describePoint.ts';

export function tubeView(cable: CableRecord, tube: TubeRecord): CableTube {
  const { id, number, rezizCount, designation } = tube;
  return { id, connectionId: cable.id, number, rezizCount, designation, origin: cable.origin };
}

/** The tubes of a cable, each with its use in one plan. */
export function plannedTubeViews(project: ProjectRecord, plan: PlanRecord, cable: CableRecord): CableTube[] {
  // May also contain null or tubes of other cables from the far side of a splice. That does no
  // harm, because only ids from cable.tubeIds are looked up in it.
  const spliced = new Set(
    splicesOf(plan, cable).flatMap((splice) => [splice.sourceTubeId, splice.targetTubeId]),
  );
  const reserves = new Map(plan.reserves.map((reserve) => [reserve.tubeId, reserve]));
  return cable.tubeIds.map((tubeId) => {
    const reserve = reserves.get(tubeId);
    const leftOver = reserve && !reserve.isStandIn ? 'RESERVE' : 'UNASSIGNED';
    // A splice takes precedence: a tube that is both spliced and reserved is shown as ASSIGNED.
    const allocation = spliced.has(tubeId) ? 'ASSIGNED' : leftOver;
    return {
      ...tubeView(cable, found(project.tubes.get(tubeId))),
      allocation,
      reserveId: reserve?.id ?? null,
    };
  });
}

/** How each approved plan uses the tubes of a cable. */
export function allocationsView(project: ProjectRecord, cable: CableRecord): CableAllocations {
  const plans = plansWithCable(project, cable.id).filter(({ status }) => status === 'APPROVED');
  return {
    plans: plans.map((plan) => {
      const { type, label } = describePoint(project, { kind: plan.ownerKind, id: plan.ownerId });
      const spliced = new Set(
        splicesOf(plan, cable).flatMap((splice) => [splice.sourceTubeId, splice.targetTubeId]),
      );
      const reserved = new Set(plan.reserves.map(({ tubeId }) => tubeId));
      // Numbers are positions in cable.tubeIds, counted from 1, not the number field of the tube.
      // If the second and fourth tube match, the result is [2, 4]. The order of tubeIds therefore
      // must not change.
      const numbersOf = (isWanted: (tubeId: string) => boolean) =>
        cable.tubeIds.flatMap((tubeId, index) => (isWanted(tubeId) ? [index + 1] : []));
      return {
        planId: plan.id,
        ownerLabel: label,
        ownerType: type,
        revision: plan.revision,
        assigned: numbersOf((tubeId) => spliced.has(tubeId)),
        reserved: numbersOf((tubeId) => reserved.has(tubeId)),
        unallocated: numbersOf((tubeId) => !spliced.has(tubeId) && !reserved.has(tubeId)),
      };
    }),
  };
}
