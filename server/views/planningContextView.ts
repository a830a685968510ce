import type { PlanningContext } from '../../src/core/contracts/planning.ts';
import { listDecided } from '../plans/listTaken.ts';
import { networkFor } from '../plans/networkFor.ts';
import { found } from '../Refusal.ts';
import { cablesAt } from '../records/cablesAt.ts';
import { findCable } from '../records/findCable.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { reachedPoints } from '../records/reachedPoints.ts';

/** Data for planning ranges of tubes in a draft: the cables at its object, and the tubes that it reserves. */
export function planningContextView(project: ProjectRecord, plan: PlanRecord): PlanningContext {
  const network = networkFor(project, plan);
  const planned = plan.cables.flatMap(({ cableId }) => findCable(network, cableId) ?? []);
  return {
    plan: { status: plan.status, version: plan.version },
    cables: [...new Set([...cablesAt(network, plan.ownerId), ...planned])].map((cable) => ({
      id: cable.id,
      cableDesignation: cable.cableDesignation,
      lineIdentifier: cable.lineIdentifier,
      ...reachedPoints(cable),
      tubes: cable.tubeIds.map((tubeId) => {
        const { id, number, rezizCount } = found(project.tubes.get(tubeId));
        return { id, number, rezizCount };
      }),
    })),
    roles: plan.cables.map(({ cableId, role }) => ({ connectionId: cableId, role })),
    reserves: listDecided(plan).map(({ tubeId }) => ({ tubeId })),
  };
}
