import { useQueries } from '@tanstack/react-query';
import { repeatAfterFailure } from '../../core/api/readQuery.ts';
import type { CableConnection } from '../../core/contracts/cables.ts';
import type { EndpointType } from '../../core/contracts/enumerations.ts';
import { cablesAtQuery } from './cableQueries.ts';

/** An object at which a cable can end. */
export interface CablePoint {
  readonly type: EndpointType;
  readonly id: string;
}

const none: readonly CableConnection[] = [];

/**
 * Returns all cables that end at an object, so that cables with the same ends can be told apart. Returns an empty
 * list while they are loading or if that fails: only cable names and the note about a second cable between two
 * points depend on them.
 */
export function useCablesAt(projectId: string, point: CablePoint | undefined): readonly CableConnection[] {
  return useCablesAtEach(projectId, point ? [point] : [])[0] ?? none;
}

/** Like `useCablesAt`, for several objects. The result has the order of `points`. */
export function useCablesAtEach(
  projectId: string,
  points: readonly CablePoint[],
): readonly (readonly CableConnection[])[] {
  const answers = useQueries({
    queries: points.map(({ type, id }) => ({
      ...cablesAtQuery(projectId, type, id),
      refetchInterval: repeatAfterFailure,
    })),
  });
  return answers.map(({ data = none }) => data);
}
