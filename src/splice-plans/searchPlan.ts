import type { FetchQueryOptions } from '@tanstack/react-query';
import { type PrepareSearch, searchAnswer } from '../core/api/findWritten.ts';
import type { SplicePlan } from './panel/planParts.ts';

type PlanQuery<Plan> = FetchQueryOptions<Plan, Error, Plan>;

/** For a write to a splice plan: gives the plan, as the answer would, once that holds what was sent. */
export function searchPlan<Plan extends SplicePlan>(
  query: PlanQuery<Plan>,
  isWritten: (plan: Plan) => boolean,
): PrepareSearch {
  return async (cache, write) => {
    const { version } = write.body;
    const search = searchAnswer(query, (plan) => (isWritten(plan) ? planAfter(plan, version) : undefined));
    return search(cache, write);
  };
}

/** The same where that shows in a part of the plan that is read by itself, such as its splices. */
export function searchPlanPart<Plan extends SplicePlan>(
  query: PlanQuery<Plan>,
  searchPart: PrepareSearch,
): PrepareSearch {
  return async (cache, write) => {
    const hasPart = await searchPart(cache, write);
    const findPlan = await searchPlan(query, () => true)(cache, write);
    return async () => ((await hasPart?.()) ? findPlan?.() : undefined);
  };
}

/** Where a colleague has written since, choices must not go on from his version as if it were one's own. */
function planAfter(plan: SplicePlan, sent: unknown): unknown {
  return typeof sent === 'number' && plan.version > sent + 1 ? { version: sent + 1 } : plan;
}
