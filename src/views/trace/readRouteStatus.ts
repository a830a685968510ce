import type { RouteStatus, RouteStep, StepState, TracedRoute } from '../../core/contracts/routeTrace.ts';
import { isSplicedStep, isSpliceStep } from './traceSteps.ts';

/** How far a signal path is. What needs somebody's attention comes first. */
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

/** Whether a path breaks off only where the device lacks the next object. Nobody has to look into that. */
export function isPartlyLoaded({ status, steps, warnings }: TracedRoute): boolean {
  const isUnplanned = (step: RouteStep) =>
    isSpliceStep(step) && step.state === 'UNPLANNED' && !step.isMissing;
  return status === 'INCOMPLETE' && warnings.includes('PARTIAL_OFFLINE') && !steps.some(isUnplanned);
}
