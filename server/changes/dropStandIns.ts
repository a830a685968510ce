import { listTaken } from '../plans/listTaken.ts';
import type { PlanRecord } from '../records/plans.ts';

/** A reserve that only stood in for a decision goes once somebody has put its tube to use, or into reserve himself. */
export function dropStandIns(plan: PlanRecord): void {
  const taken = new Set(listTaken(plan));
  plan.reserves = plan.reserves.filter(({ isStandIn, tubeId }) => !isStandIn || !taken.has(tubeId));
}
