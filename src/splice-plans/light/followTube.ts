import type { RouteStep } from '../../core/contracts/routeTrace.ts';
import {
  type Endpoint,
  farEndOf,
  type IndexedUse,
  keyOfTube,
  type TubePlace,
  type UsedTube,
} from './PlanUse.ts';
import type { CablePaths } from './readPaths.ts';

/** Where a tube leads to in one direction. */
export type TubeEnd =
  /** A position of a splice unit. */
  | { readonly type: 'LIT' }
  /** A cabinet, or the house that a closure leads to. */
  | { readonly type: 'SERVED'; readonly point: Endpoint; readonly tube: TubePlace }
  | { readonly type: 'KEPT'; readonly point: Endpoint }
  /** No plan says yet how it goes on. */
  | { readonly type: 'OPEN'; readonly point: Endpoint | undefined; readonly tube: TubePlace };

/** What a walk has to know of where it begins. */
type Start = Pick<IndexedUse, 'ownerId' | 'cableById'>;

/**
 * Follows tubes from splice to splice: at the given closures and POPs by what is planned there, everywhere else by the
 * plans in force.
 */
export function createTubeWalk(uses: readonly IndexedUse[], paths: ReadonlyMap<string, CablePaths>) {
  const places = new Map(uses.map((use) => [use.ownerId, use]));

  /** Where a tube leads to that leaves this place. */
  return function followTube({ connectionId, number }: Omit<UsedTube, 'id'>, from: Start): TubeEnd {
    const seen = new Set<string>();
    let tube: TubePlace = { cableId: connectionId, number };
    let here = from;
    while (!seen.has(keyOfTube(tube))) {
      seen.add(keyOfTube(tube));
      const arrival = leave(here, tube, places, paths.get(tube.cableId));
      if ('type' in arrival) return arrival;
      here = arrival.here;
      const next = goOn(arrival.here, arrival.tube);
      if ('type' in next) return next;
      tube = next;
    }
    return { type: 'OPEN', point: undefined, tube };
  };
}

interface Arrival {
  readonly here: IndexedUse;
  readonly tube: TubePlace;
}

/** To the end of the path, or to the next place that has a plan of its own. */
function leave(
  from: Start,
  start: TubePlace,
  places: ReadonlyMap<string, IndexedUse>,
  paths: CablePaths | undefined,
): TubeEnd | Arrival {
  const cable = from.cableById.get(start.cableId);
  const farEnd = cable && farEndOf(cable, from.ownerId);
  const nearest = places.get(farEnd?.id ?? '');
  if (nearest) return { here: nearest, tube: start };
  if (farEnd?.type === 'KVZ') return { type: 'SERVED', point: farEnd, tube: start };

  const { steps, position } = paths?.get(start.number) ?? { steps: [], position: 0 };
  const ahead = steps.slice(position + 1);
  const behind = steps.slice(0, position).reverse();
  const onward = [ahead, behind].find(([next]) => next && farEnd && idOf(next) === farEnd.id) ?? [];
  let tube = start;
  for (const step of onward) {
    if (step.type === 'CABLE') {
      tube = { cableId: step.id, number: step.tubeNumber };
      continue;
    }
    const here = places.get(idOf(step));
    if (here) return { here, tube };
    const point = describePoint(step);
    if (step.type === 'KVZ' || (step.type === 'MUFFE' && step.house)) return { type: 'SERVED', point, tube };
    if (step.state === 'RESERVE') return { type: 'KEPT', point };
    if (!step.assignmentId) return { type: 'OPEN', point, tube };
    if (step.type === 'POP_EVS') return { type: 'LIT' };
  }
  return { type: 'OPEN', point: onward.length === 0 ? farEnd : undefined, tube };
}

/** Across the splice, if there is one. */
function goOn({ ownerId, cableById, idByPlace, ...place }: IndexedUse, tube: TubePlace): TubeEnd | TubePlace {
  const tubeId = idByPlace.get(keyOfTube(tube)) ?? '';
  const point = cableById.get(tube.cableId)?.ends.find(({ endpoint }) => endpoint.id === ownerId)?.endpoint;
  if (point && place.reserved.has(tubeId)) return { type: 'KEPT', point };
  if (!place.partners.has(tubeId)) return { type: 'OPEN', point, tube };
  const partner = place.tubeById.get(place.partners.get(tubeId) ?? '');
  return partner ? { cableId: partner.connectionId, number: partner.number } : { type: 'LIT' };
}

type PointStep = Exclude<RouteStep, { type: 'CABLE' }>;

function idOf(step: RouteStep): string {
  return step.type === 'POP_EVS' ? step.popId : step.id;
}

function describePoint(step: PointStep): Endpoint {
  if (step.type === 'POP_EVS') return { id: step.popId, label: step.popLabel, address: step.popAddress };
  const house = step.type === 'MUFFE' ? step.house : undefined;
  return house
    ? { id: `${step.id} ${house}`, label: house, address: null }
    : { id: step.id, label: step.label, address: step.address };
}
