import type { FetchQueryOptions } from '@tanstack/react-query';
import { type PrepareSearch, searchAnswer } from '../core/api/findWritten.ts';
import type { SplicePlan } from './panel/planParts.ts';

type PlanQuery<Plan> = FetchQueryOptions<Plan, Error, Plan>;

/**
 * Searches for a write to a splice plan after a lost answer. Returns the plan in place of the answer if the plan
 * contains what was sent.
 */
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

/**
 * Like `searchPlan`, but for writes that only show in a part of the plan with a separate request, such as its
 * splices.
 */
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

/**
 * If another user has changed the plan since, returns only the version that the write itself produced. Otherwise
 * the user's other input would be saved over that change without a conflict.
 */
function planAfter(plan: SplicePlan, sent: unknown): unknown {
  return typeof sent === 'number' && plan.version > sent + 1 ? { version: sent + 1 } : plan;
}
