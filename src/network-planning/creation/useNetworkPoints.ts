import { useQueries } from '@tanstack/react-query';
import { joinFailures } from '../../core/ui/joinFailures.ts';
import { endpointTypes, PLANNING_KINDS, pointListQuery } from '../planningKinds.ts';
import type { NetworkPoint } from './useNetworkCable.ts';

export interface ChoosablePoint extends NetworkPoint {
  /** Type and id in one text, as the value of an `<option>`. */
  readonly key: string;
  readonly label: string;
}

/** Fetches all points that a cable can join. `points` is undefined until all have loaded. */
export function useNetworkPoints(projectId: string) {
  const lists = useQueries({ queries: PLANNING_KINDS.map((kind) => pointListQuery(projectId, kind)) });
  const missing = lists.find(({ data }) => data === undefined);
  const points = PLANNING_KINDS.flatMap((kind, at): ChoosablePoint[] => {
    const type = endpointTypes[kind];
    return (lists[at]?.data ?? []).map(({ id, label }) => ({ type, id, key: pointKey({ type, id }), label }));
  });
  return {
    points: missing ? undefined : points,
    /** A failed or still loading query, for `QueryState`. Undefined if there is none. */
    state: joinFailures(lists) ?? missing,
  };
}

export function pointKey({ type, id }: NetworkPoint): string {
  return `${type}:${id}`;
}
