import type { RouteStep, TracedRoute } from '../../core/contracts/routeTrace.ts';

/** The place where the connection of a cabinet or house ends without light. */
export interface DarkEnd {
  readonly label: string;
  readonly isReserve: boolean;
}

/**
 * Returns the end of a path that serves a cabinet or house but reaches no splice unit, even if all its splices are
 * done. Returns undefined if the path has light, or if it is unknown how it continues.
 */
export function findDarkEnd({ status, steps }: TracedRoute): DarkEnd | undefined {
  const ends = [steps.at(0), steps.at(-1)];
  const served = ends.find(isServed);
  const end = ends.find((step) => step !== served);
  // A tube that is only a reserve of the cabinet needs no light.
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
