import type { QueryClient } from '@tanstack/react-query';
import { type QueryKey, queryKeys } from '../../core/api/queryKeys.ts';
import { tryAnswer } from '../../core/contracts/readAnswer.ts';
import { MuffeSplicePlan, PopSplicePlan } from '../../core/contracts/splicePlans.ts';

type Plan = MuffeSplicePlan | PopSplicePlan;
type RevisionList = { readonly items: readonly Pick<Plan, 'id' | 'status' | 'active'>[] };

/**
 * If the answer to a write is a splice plan, shows it immediately and updates which revision is active. Returns the
 * plan's version and the id of its closure or POP; undefined if the answer isn't a plan.
 */
export async function storePlanAnswer(cache: QueryClient, answer: unknown) {
  const popPlan = tryAnswer(PopSplicePlan, answer);
  if (popPlan.success) {
    const { data: plan } = popPlan;
    await storePlan(
      cache,
      plan,
      queryKeys.reziz('popPlan', plan.id),
      queryKeys.reziz('popPlans', plan.popId),
    );
    return { ownerId: plan.popId, version: plan.version };
  }
  const muffePlan = tryAnswer(MuffeSplicePlan, answer);
  if (muffePlan.success) {
    const { data: plan } = muffePlan;
    await storePlan(cache, plan, queryKeys.reziz('plan', plan.id), queryKeys.reziz('plans', plan.muffeId));
    return { ownerId: plan.muffeId, version: plan.version };
  }
  return undefined;
}

async function storePlan(
  cache: QueryClient,
  plan: Plan,
  planKey: QueryKey,
  revisionsKey: QueryKey,
): Promise<void> {
  // A request that was sent before the write would restore the old plan.
  await cache.cancelQueries({ queryKey: planKey, exact: true });
  cache.setQueryData(planKey, plan);
  cache.setQueriesData<RevisionList>({ queryKey: revisionsKey }, (list) => list && withRevision(list, plan));
}

function withRevision(list: RevisionList, { id, status, active }: Plan): RevisionList {
  return {
    ...list,
    items: list.items.map((revision) => {
      if (revision.id === id) return { ...revision, status, active };
      return active ? { ...revision, active: false } : revision;
    }),
  };
}
