import type { RouteStep, TracedRoute } from '../../core/contracts/routeTrace.ts';

/** What keeps the light from a cabinet or a house. */
export interface DarkEnd {
  readonly label: string;
  readonly isReserve: boolean;
}

/**
 * Where a path ends that serves a cabinet or a house and reaches no splice unit, however much of it is spliced.
 * Undefined for one that gets light, and where nobody knows how it goes on.
 */
export function findDarkEnd({ status, steps }: TracedRoute): DarkEnd | undefined {
  const ends = [steps.at(0), steps.at(-1)];
  const served = ends.find(isServed);
  const end = ends.find((step) => step !== served);
  // What a cabinet only has in reserve needs no light.
  if (!served || !end || (served.type === 'KVZ' && status === 'RESERVE')) return undefined;
  switch (end.type) {
    case 'KVZ':
      return { label: end.label, isReserve: false };
    case 'CABLE':
      return undefined;
    case 'MUFFE':
    case 'POP_EVS': {
      if (end.assignmentId || end.isMissing) return undefined;
      const label = end.type === 'MUFFE' ? end.label : end.popLabel;
      return { label, isReserve: end.state === 'RESERVE' };
    }
  }
}

function isServed(step: RouteStep | undefined): boolean {
  return step?.type === 'KVZ' || (step?.type === 'MUFFE' && Boolean(step.house));
}
