import type { RouteStep } from '../../core/contracts/routeTrace.ts';
import { nameTube, type SpliceSide } from '../../core/display/nameTube.ts';
import type { CableStep } from './traceSteps.ts';

type Steps = readonly RouteStep[];
type MuffeStep = Extract<RouteStep, { type: 'MUFFE' }>;

/** What the tube of a cable on a path is called. */
export function nameTracedTube({ tubePrefix, tubeNumber }: CableStep): string {
  return `${tubePrefix} ${tubeNumber}`;
}

/** Which tube a closure splices onto which; none where no splice is planned. */
export function nameTracedSplice(steps: Steps, step: MuffeStep): string | undefined {
  const { sourceTube, targetTube } = step;
  if (sourceTube === null || targetTube === null) return undefined;
  const [before, after] = neighboursOf(steps, step).map((neighbour) =>
    neighbour?.type === 'CABLE' ? neighbour : undefined,
  );
  // Splices lead away from the POP, and a path towards it.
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
