import type { RouteStep } from '../../core/contracts/routeTrace.ts';
import { nameTube, type SpliceSide } from '../../core/display/nameTube.ts';
import type { CableStep } from './traceSteps.ts';

type Steps = readonly RouteStep[];
type MuffeStep = Extract<RouteStep, { type: 'MUFFE' }>;

/** Returns the name of the tube that a path uses in a cable. */
export function nameTracedTube({ tubePrefix, tubeNumber }: CableStep): string {
  return `${tubePrefix} ${tubeNumber}`;
}

/** Names the two tubes that a closure splices together. Returns undefined if no splice is planned. */
export function nameTracedSplice(steps: Steps, step: MuffeStep): string | undefined {
  const { sourceTube, targetTube } = step;
  if (sourceTube === null || targetTube === null) return undefined;
  const [before, after] = neighboursOf(steps, step).map((neighbour) =>
    neighbour?.type === 'CABLE' ? neighbour : undefined,
  );
  // A splice is directed away from the POP, but a path towards it, so the source is usually the next cable.
  const isTurned = after?.tubeNumber !== sourceTube && before?.tubeNumber === sourceTube;
  const [source, target] = isTurned ? [before, after] : [after, before];
  const nameEnd = (cable: CableStep | undefined, number: number, side: SpliceSide) =>
    cable ? nameTracedTube(cable) : nameTube(number, undefined, side);
  return `${nameEnd(source, sourceTube, 'source')} → ${nameEnd(target, targetTube, 'target')}`;
}

function neighboursOf(steps: Steps, step: RouteStep) {
  const position = steps.indexOf(step);
  return [steps[position - 1], steps[position + 1]];
}
