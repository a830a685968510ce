import { useQueries } from '@tanstack/react-query';
import { repeatAfterFailure } from '../../core/api/readQuery.ts';
import type { CableConnection } from '../../core/contracts/cables.ts';
import type { EndpointType } from '../../core/contracts/enumerations.ts';
import { cablesAtQuery } from './cableQueries.ts';

/** Where a cable can end. */
export interface CablePoint {
  readonly type: EndpointType;
  readonly id: string;
}

const none: readonly CableConnection[] = [];

/**
 * All cables that end at an object, to tell one from its twins. Only a word beside a name hangs on them: until they are
 * there, or while they can't be had, there are none.
 */
export function useCablesAt(projectId: string, point: CablePoint | undefined): readonly CableConnection[] {
  return useCablesAtEach(projectId, point ? [point] : [])[0] ?? none;
}

/** The same for several objects, in their order. */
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
