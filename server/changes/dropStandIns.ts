import { listTaken } from '../plans/listTaken.ts';
import type { PlanRecord } from '../records/plans.ts';

/** Removes stand-in reserves of tubes that have since been spliced, or reserved by a user. */
export function dropStandIns(plan: PlanRecord): void {
  const taken = new Set(listTaken(plan));
  plan.reserves = plan.reserves.filter(({ isStandIn, tubeId }) => !isStandIn || !taken.has(tubeId));
}
