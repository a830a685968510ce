import type { RouteStatus, RouteStep, StepState, TracedRoute } from '../../core/contracts/routeTrace.ts';
import { isSplicedStep, isSpliceStep } from './traceSteps.ts';

/** Derives the status of a signal path from its steps. Problems take precedence over progress. */
export function readRouteStatus(steps: readonly RouteStep[], warnings: readonly string[]): RouteStatus {
  const states = new Set(steps.filter(isSpliceStep).map(({ state }) => state));
  const has = (state: StepState) => states.has(state);
  const spliced = steps.filter(isSplicedStep);
  if (has('CONFLICT')) return 'CONFLICT';
  if (has('BLOCKED')) return 'BLOCKED';
  if (has('RESERVE') && spliced.length === 0) return 'RESERVE';
  if (warnings.includes('PARTIAL_OFFLINE') || has('UNPLANNED') || spliced.length === 0) return 'INCOMPLETE';
  if (spliced.every(({ state }) => state === 'COMPLETED')) return 'COMPLETE';
  return has('COMPLETED') || has('STARTED') ? 'IN_PROGRESS' : 'NOT_STARTED';
}

/**
 * Whether a path is only incomplete because the device lacks the next object. Nothing is wrong with the project
 * then.
 */
export function isPartlyLoaded({ status, steps, warnings }: TracedRoute): boolean {
  const isUnplanned = (step: RouteStep) =>
    isSpliceStep(step) && step.state === 'UNPLANNED' && !step.isMissing;
  return status === 'INCOMPLETE' && warnings.includes('PARTIAL_OFFLINE') && !steps.some(isUnplanned);
}
