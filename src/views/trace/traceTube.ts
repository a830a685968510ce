import type { PackageCable } from '../../core/contracts/offlinePackage.ts';
import type { RouteStep, TracedRoute } from '../../core/contracts/routeTrace.ts';
import { cableEndNodes } from './cableEnds.ts';
import { readRouteStatus } from './readRouteStatus.ts';
import { cableTubeStep, isSplicedStep, isSpliceStep } from './traceSteps.ts';
import { type TraceNetwork, walkTraceDirection } from './walkTraceDirection.ts';

/** Traces the signal path through one tube in both directions. The steps lead from the cabinet to the POP. */
export function traceTube(network: TraceNetwork, cable: PackageCable, tubeNumber: number): TracedRoute {
  const [end, otherEnd] = cableEndNodes(cable);
  const back = walkTraceDirection(network, cable, tubeNumber, end);
  const onward = walkTraceDirection(network, cable, tubeNumber, otherEnd);
  const chain = [...back.steps.toReversed(), cableTubeStep(cable, tubeNumber), ...onward.steps];
  const steps = markTransits(leadToPop(chain), network.cables);
  const warnings = [...new Set([...back.warnings, ...onward.warnings])];

  const kvz = steps.find((step) => step.type === 'KVZ');
  const pop = steps.find((step) => step.type === 'POP_EVS');
  const spliced = steps.filter(isSplicedStep);
  const blockedReasons = steps.flatMap((step) =>
    isSpliceStep(step) && step.blockedReason ? [step.blockedReason] : [],
  );
  return {
    id: steps.map(stepKey).join('->'),
    status: readRouteStatus(steps, warnings),
    kvz: kvz ? { id: kvz.id, label: kvz.label, address: kvz.address, ready: kvz.ready } : null,
    pop: pop ? { id: pop.popId, label: pop.popLabel, address: pop.popAddress } : null,
    evs:
      pop && pop.evsNumber !== null
        ? {
            number: pop.evsNumber,
            cassette: pop.cassette,
            position: pop.position,
            rezizRange: pop.rezizRange,
          }
        : null,
    transitMuffeCount: steps.filter((step) => step.type === 'MUFFE' && step.isTransit).length,
    completedSplices: spliced.filter(({ state }) => state === 'COMPLETED').length,
    totalSplices: spliced.length,
    blockedReasons: [...new Set(blockedReasons)],
    warnings,
    steps,
    continuities: [],
  };
}

function leadToPop(chain: readonly RouteStep[]): readonly RouteStep[] {
  const [first, last] = [chain.at(0)?.type, chain.at(-1)?.type];
  const isBackwards = (last === 'KVZ' && first !== 'KVZ') || (first === 'POP_EVS' && last !== 'POP_EVS');
  return isBackwards ? chain.toReversed() : chain;
}

/**
 * Marks the closures that a path only passes through: if it has several, all but the one at the cabinet's cable.
 */
function markTransits(steps: readonly RouteStep[], cables: ReadonlyMap<string, PackageCable>): RouteStep[] {
  const hasKvz = steps.some(({ type }) => type === 'KVZ');
  const hasSeveralClosures = steps.filter(({ type }) => type === 'MUFFE').length > 1;
  return steps.map((step, position) => {
    if (step.type !== 'MUFFE' || !step.assignmentId || !hasSeveralClosures) return step;
    const [before, after] = [steps[position - 1], steps[position + 1]];
    if (before?.type !== 'CABLE' || after?.type !== 'CABLE') return step;
    const isAtKvzCable = [before, after].some(({ id }) => cables.get(id)?.kvzId);
    return { ...step, isTransit: !hasKvz || !isAtKvzCable };
  });
}

function stepKey(step: RouteStep): string {
  switch (step.type) {
    case 'KVZ':
      return `K:${step.id}`;
    case 'CABLE':
      return `C:${step.id}#${step.tubeNumber}`;
    case 'MUFFE':
      return `M:${step.id}:${step.assignmentId ?? step.state}`;
    case 'POP_EVS':
      return `P:${step.popId}:${step.assignmentId ?? step.state}`;
  }
}
