import { queryOptions } from '@tanstack/react-query';
import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { PlanningEvsList } from '../../core/contracts/planning.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';

/** Fetches the EVS of a POP with this number and the state of its positions; null if there is none. */
export function planningEvsQuery(projectId: string, popId: string, number: number) {
  const path = withQuery(apiPath`/projects/${projectId}/planning/evs`, { popId, search: number });
  return queryOptions({
    queryKey: queryKeys.reziz('evsPicker', 'planning', popId, number),
    queryFn: async ({ signal }) => {
      const { items } = readAnswer(PlanningEvsList, await apiFetch(path, { signal }));
      return items.find((evs) => evs.number === number) ?? null;
    },
  });
}
