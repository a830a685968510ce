import { useQueries } from '@tanstack/react-query';
import { planningCablesQuery } from '../../splice-plans/planningCablesQuery.ts';
import type { NetworkPoint } from './useNetworkCable.ts';

/**
 * Fetches the cables at one of two points, which include all cables between them. Returns undefined until a cabinet or
 * closure is among the points: each cable ends at one.
 */
export function useCablesBetween(projectId: string, ...points: readonly (NetworkPoint | undefined)[]) {
  const ends = points.flatMap((point) => (point && point.type !== 'POP' ? [point] : []));
  const [query] = useQueries({
    queries: ends.slice(0, 1).map(({ type, id }) => ({
      ...(type === 'KVZ'
        ? planningCablesQuery(projectId, id)
        : planningCablesQuery(projectId, undefined, id)),
      staleTime: 0,
    })),
  });
  // An earlier answer may lack the newest cables.
  return query && { ...query, data: query.isFetchedAfterMount ? query.data : undefined };
}
