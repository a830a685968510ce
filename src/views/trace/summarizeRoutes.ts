import type { RouteStatus, RouteTrace, TracedRoute } from '../../core/contracts/routeTrace.ts';
import { isSpliceStep } from './traceSteps.ts';

export interface RouteCounts {
  readonly total: number;
  readonly complete: number;
  readonly inProgress: number;
  readonly notStarted: number;
  readonly blocked: number;
  readonly reserve: number;
  readonly incomplete: number;
  readonly conflict: number;
  readonly transitCount: number;
}

/** Counts the signal paths by status, for the summary above their list. */
export function summarizeRoutes(routes: readonly TracedRoute[]): RouteCounts {
  return {
    total: routes.length,
    complete: countStatus(routes, 'COMPLETE'),
    inProgress: countStatus(routes, 'IN_PROGRESS'),
    notStarted: countStatus(routes, 'NOT_STARTED'),
    blocked: countStatus(routes, 'BLOCKED'),
    reserve: countStatus(routes, 'RESERVE'),
    incomplete: countStatus(routes, 'INCOMPLETE'),
    conflict: countStatus(routes, 'CONFLICT'),
    transitCount: routes.reduce((sum, { transitMuffeCount }) => sum + transitMuffeCount, 0),
  };
}

/** Creates the summary that is part of a trace. */
export function summarizeTrace(routes: readonly TracedRoute[]): RouteTrace['summary'] {
  return {
    totalRoutes: routes.length,
    completeToPop: routes.filter(({ pop, evs }) => pop && evs).length,
    completeToKvz: routes.filter(({ kvz }) => kvz).length,
    withTransitMuffe: routes.filter(({ transitMuffeCount }) => transitMuffeCount > 0).length,
    reserves: routes.filter(holdsReserve).length,
    blocked: countStatus(routes, 'BLOCKED'),
    incomplete: countStatus(routes, 'INCOMPLETE'),
    conflicts: countStatus(routes, 'CONFLICT'),
  };
}

function countStatus(routes: readonly TracedRoute[], wanted: RouteStatus): number {
  return routes.filter(({ status }) => status === wanted).length;
}

function holdsReserve({ status, steps }: TracedRoute): boolean {
  return status === 'RESERVE' || steps.some((step) => isSpliceStep(step) && step.state === 'RESERVE');
}
