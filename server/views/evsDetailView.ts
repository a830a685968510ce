/*
 * Lays the splices of a plan over the cassettes and positions of an EVS. The plan's assignments
 * are first narrowed to this EVS and converted, then each position picks its own by id. Without a
 * plan the hardware is still listed in full, with null at each position.
 */
import type { EvsDetail } from '../../src/core/contracts/splicePlans.ts';
import { found } from '../Refusal.ts';
import type { EvsRecord } from '../records/network.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { fiberRanges, popAssignmentView } from './assignmentView.ts';
import { evsView } from './popView.ts';

/** An EVS with the splices that a plan puts on its positions. */
export function evsDetailView(
  store: Store,
  project: ProjectRecord,
  evs: EvsRecord,
  plan: PlanRecord | undefined,
): EvsDetail {
  // The callback runs only if there are assignments, and then the plan exists, so found(plan)
  // merely narrows the type.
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
