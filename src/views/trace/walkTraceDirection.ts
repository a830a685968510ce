import type { PackageCable } from '../../core/contracts/offlinePackage.ts';
import type { RouteStep } from '../../core/contracts/routeTrace.ts';
import type { WorkAssignment } from '../../core/contracts/work.ts';
import { type CableEndNode, otherCableEnd } from './cableEnds.ts';
import type { Network } from './indexNetwork.ts';
import {
  assignmentStepState,
  cableTubeStep,
  kvzTraceStep,
  muffeTraceStep,
  type NodeStep,
  type PlannedWork,
  popTraceStep,
} from './traceSteps.ts';
import { sourceTubeOf, type Tube, targetTubeOf, tubeKey } from './tubes.ts';

const TRACE_MAX_STEPS = 1000;
const TRACE_MAX_VISITED_TUBES = 10000;

export interface TraceNetwork extends Network {
  /** Ids of splices with a queued change in conflict with the server. The user has to decide on them. */
  readonly conflicts: ReadonlySet<string>;
}

export interface TraceWalk {
  readonly steps: readonly RouteStep[];
  readonly warnings: readonly string[];
}

/** Follows a tube to one end of its cable, and from there on from splice to splice. */
export function walkTraceDirection(
  network: TraceNetwork,
  startCable: PackageCable,
  startNumber: number,
  startEnd: CableEndNode | undefined,
): TraceWalk {
  const steps: RouteStep[] = [];
  const warnings = new Set<string>();
  let cable = startCable;
  let tube: Tube = { cableId: cable.id, number: startNumber };
  let end = startEnd;
  const visited = new Set([tubeKey(tube)]);

  for (let hops = 0; end && hops < TRACE_MAX_STEPS && visited.size < TRACE_MAX_VISITED_TUBES; hops += 1) {
    const work = findPlannedWork(network, end.id, tube);
    const step = nodeStep(network, end, cable, work);
    steps.push(step);
    if (step.isMissing) warnings.add('PARTIAL_OFFLINE');

    const next = end.kind === 'Muffe' && work.assignment ? crossSplice(work.assignment, tube) : null;
    if (!next) break;
    if (visited.has(tubeKey(next))) {
      warnings.add('CYCLE_DETECTED');
      break;
    }
    visited.add(tubeKey(next));
    const nextCable = network.cables.get(next.cableId);
    if (!nextCable) {
      warnings.add('PARTIAL_OFFLINE');
      break;
    }
    steps.push(cableTubeStep(nextCable, next.number));
    end = otherCableEnd(nextCable, end.id);
    cable = nextCable;
    tube = next;
  }
  return { steps, warnings: [...warnings] };
}

function findPlannedWork(
  { tubes, houses, conflicts, readAssignment }: TraceNetwork,
  nodeId: string,
  tube: Tube,
): PlannedWork {
  const use = tubes.get(tube.cableId)?.get(tube.number);
  const splice = use?.splices.find((planned) => planned.isOnPath && planned.nodeId === nodeId);
  if (splice) {
    const assignment = readAssignment(splice);
    return { assignment, state: assignmentStepState(assignment, conflicts) };
  }
  const isReserved = use?.reserves.some((reserve) => reserve.nodeId === nodeId);
  return {
    assignment: null,
    state: isReserved ? 'RESERVE' : 'UNPLANNED',
    house: houses.get(nodeId)?.get(tubeKey(tube)),
  };
}

function nodeStep(network: Network, end: CableEndNode, cable: PackageCable, work: PlannedWork): NodeStep {
  switch (end.kind) {
    case 'Kvz':
      return kvzTraceStep(network, end.id, cable);
    case 'Muffe':
      return muffeTraceStep(network, end.id, cable, work);
    case 'Pop':
      return popTraceStep(network, end.id, cable, work);
  }
}

/** Returns the tube on the other side of the splice. */
function crossSplice(assignment: WorkAssignment, { cableId, number }: Tube): Tube | null {
  const source = sourceTubeOf(assignment);
  const isSource = source?.cableId === cableId && source.number === number;
  return isSource ? targetTubeOf(assignment) : source;
}
