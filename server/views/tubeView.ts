import type { CableAllocations, CableTube } from '../../src/core/contracts/cables.ts';
import { plansWithCable, splicesOf } from '../records/findPlan.ts';
import type { CableRecord, TubeRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { describePoint } from './describePoint.ts';

export function tubeView(cable: CableRecord, tube: TubeRecord): CableTube {
  const { id, number, rezizCount, designation } = tube;
  return { id, connectionId: cable.id, number, rezizCount, designation, origin: cable.origin };
}

/** What each approved plan does with the tubes of a cable. */
export function allocationsView(project: ProjectRecord, cable: CableRecord): CableAllocations {
  const plans = plansWithCable(project, cable.id).filter(({ status }) => status === 'APPROVED');
  return {
    plans: plans.map((plan) => {
      const { type, label } = describePoint(project, { kind: plan.ownerKind, id: plan.ownerId });
      const spliced = new Set(
        splicesOf(plan, cable).flatMap((splice) => [splice.sourceTubeId, splice.targetTubeId]),
      );
      const reserved = new Set(plan.reserves.map(({ tubeId }) => tubeId));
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
