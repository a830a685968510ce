import type { CableEnd } from '../../core/contracts/cables.ts';
import type { PlanningCable, PlanningTube } from '../../core/contracts/networkPlanning.ts';
import { groupBy } from '../../core/display/groupBy.ts';
import type { CableReach } from '../../core/display/nameTube.ts';
import { createTubeWalk } from './followTube.ts';
import { type JudgedTubes, judgeTubes } from './judgeTubes.ts';
import { doesLeadOn, measureDistances } from './measureDistances.ts';
import type { CablePaths } from './readPaths.ts';
import { type Endpoint, indexUse, type TubePlace, type TubeUse } from './TubeUse.ts';

export interface Surroundings {
  /** All cables of the project; none until they are known. */
  readonly network: readonly PlanningCable[] | undefined;
  /** Where the tubes lead to by the plans in force, by the id of their cable. */
  readonly paths: ReadonlyMap<string, CablePaths>;
  /** Drafts that come into force together with this one. */
  readonly together?: readonly TubeUse[];
}

/** A cabinet or closure without light. */
export interface UnlitPoint {
  readonly endpoint: Endpoint;
  /** Those that are dark there, where it isn't the whole point. */
  readonly tubes?: { readonly cable: CableReach | undefined; readonly numbers: readonly number[] };
  /** The closure or POP that keeps in reserve what leads to it. */
  readonly keptAt?: Endpoint | undefined;
}

export interface Light {
  /** Of the closure or POP. */
  readonly ownerId: string;
  /** No POP can reach the place yet. */
  readonly lacksPop: boolean;
  /** Ids of the cables that take it further. */
  readonly onward: ReadonlySet<string>;
  /** Ids of the tubes that bring none, with the closure or POP that keeps them in reserve, if one does. */
  readonly darkSources: ReadonlyMap<string, Endpoint | undefined>;
  readonly unlitPoints: readonly UnlitPoint[];
  /** Ids of the tubes that are wanted further on and get none. */
  readonly unlitTubes: ReadonlySet<string>;
}

/** Where light goes by the plan of a closure or POP, and who gets none: it ends in reserve here, or had ended before. */
export function followLight(use: TubeUse, { network: known, paths, together = [] }: Surroundings): Light {
  const { ownerId, cables, tubes } = use;
  const network = foreseeNetwork(known ?? [], [use, ...together]);
  const distances = measureDistances(network);
  const lacksPop = known !== undefined && cables.length > 0 && !distances.has(ownerId);
  const allIds = new Set(cables.map(({ id }) => id));
  const onward = lacksPop
    ? allIds
    : new Set(cables.filter((cable) => doesLeadOn(cable, ownerId, distances)).map(({ id }) => id));
  const litFromHere = lacksPop ? allIds : listLitFrom(ownerId, cables, network, distances);
  const indexed = indexUse(use);
  const followTube = createTubeWalk([indexed, ...together.map(indexUse)], paths);
  const judged = judgeTubes(indexed, followTube, litFromHere);
  const { endOf, isDark, isLit, isTarget, findKeeper } = judged;

  const leadsOn = (tube: PlanningTube) => onward.has(tube.connectionId) || isTarget(tube);
  const tubesByCable = groupBy(tubes, ({ connectionId }) => connectionId);
  const darkCables = new Set(
    cables.filter(({ id }) => {
      const own = tubesByCable.get(id) ?? [];
      return own.every(isDark) && own.some(leadsOn);
    }),
  );
  const stillLit = measureDistances(network.filter((cable) => !darkCables.has(cable)));
  const isCutOff = ({ id }: Endpoint) => (distances.get(id) ?? 0) > 0 && !stillLit.has(id);

  const cableById = new Map(network.map((cable) => [cable.id, cable]));
  const unlit = tubes.flatMap((tube): UnlitTube[] => {
    const cable = cableById.get(tube.connectionId);
    const wanting = cable && isDark(tube) && findWanting(cable, tube, judged, leadsOn(tube));
    return wanting ? [{ ...wanting, tubeId: tube.id, keptAt: findKeeper(tube) }] : [];
  });
  const wholly = listEnds(network.filter(wantsLight))
    .filter(isCutOff)
    .map((endpoint) => ({
      endpoint,
      keptAt: unlit.find((next) => next.endpoint.id === endpoint.id)?.keptAt,
    }));
  const partly = groupUnlit(unlit.filter(({ endpoint }) => !isCutOff(endpoint))).map(
    ({ cableId, numbers, ...point }): UnlitPoint =>
      // Where nothing has light, it doesn't matter which tube it is.
      lacksPop ? point : { ...point, tubes: { cable: cableById.get(cableId), numbers } },
  );
  return {
    ownerId,
    lacksPop,
    onward,
    darkSources: new Map(
      tubes
        .filter((tube) => !isLit(tube))
        .map((tube) => {
          const end = endOf(tube);
          return [tube.id, end?.type === 'KEPT' ? end.point : undefined];
        }),
    ),
    unlitPoints: [...wholly, ...partly],
    unlitTubes: new Set(unlit.map(({ tubeId }) => tubeId)),
  };
}

/** A dark tube here, and the tube that would bring its light to who misses it. */
interface UnlitTube extends TubePlace {
  readonly tubeId: string;
  readonly endpoint: Endpoint;
  readonly keptAt: Endpoint | undefined;
}

/** Who misses the light of a dark tube: a cabinet that uses it, or a closure to which it is passed on. */
function findWanting(
  { id, kvzActiveGroups }: PlanningCable,
  tube: PlanningTube,
  { endOf, isTarget }: JudgedTubes,
  leadsOn: boolean,
): (TubePlace & Pick<UnlitTube, 'endpoint'>) | undefined {
  const end = endOf(tube);
  // Towards the POP, an open end misses nothing.
  if (end?.type !== 'SERVED' && !(end?.type === 'OPEN' && leadsOn)) return undefined;
  const isPassedOn = isTarget(tube) || end.tube.cableId !== id;
  const isUsed = isPassedOn || (end.type === 'SERVED' && kvzActiveGroups.includes(tube.number));
  return end.point && isUsed ? { ...end.tube, endpoint: end.point } : undefined;
}

/** Once for each cable of a point, and for each place that keeps some of its light. */
function groupUnlit(unlit: readonly UnlitTube[]) {
  const groups = groupBy(unlit, ({ endpoint, cableId, keptAt }) => [endpoint.id, cableId, keptAt?.id].join());
  return [...groups.values()].flatMap((group) => {
    const numbers = group.map(({ number }) => number).toSorted((a, b) => a - b);
    return group.slice(0, 1).map(({ endpoint, cableId, keptAt }) => ({ endpoint, cableId, keptAt, numbers }));
  });
}

/** The cables as they will lie with these plans: some of them belong to a change of the network. */
function foreseeNetwork(
  network: readonly PlanningCable[],
  uses: readonly TubeUse[],
): readonly PlanningCable[] {
  const ownerIds = new Set(uses.map(({ ownerId }) => ownerId));
  const others = network.filter(({ ends }) => !ends.some(({ endpoint }) => ownerIds.has(endpoint.id)));
  const own = new Map(uses.flatMap(({ cables }) => cables).map((cable) => [cable.id, cable]));
  return [...others, ...own.values()];
}

/** Ids of the cables of a closure whose other end has no way to a POP but through here. */
function listLitFrom(
  ownerId: string,
  cables: readonly PlanningCable[],
  network: readonly PlanningCable[],
  distances: ReadonlyMap<string, number>,
): ReadonlySet<string> {
  if (!distances.get(ownerId)) return new Set();
  const isHere = ({ endpoint }: CableEnd) => endpoint.id === ownerId;
  const besides = measureDistances(network.filter(({ ends }) => !ends.some(isHere)));
  const isLit = (end: CableEnd) => isHere(end) || end.endpoint.type === 'POP' || besides.has(end.endpoint.id);
  return new Set(cables.filter(({ ends }) => !ends.every(isLit)).map(({ id }) => id));
}

/** Each point once. */
function listEnds(cables: readonly PlanningCable[]): readonly Endpoint[] {
  const endpoints = cables.flatMap(({ ends }) => ends.map(({ endpoint }) => endpoint));
  return [...new Map(endpoints.map((endpoint) => [endpoint.id, endpoint])).values()];
}

/** A cabinet that uses none of a cable's tubes misses nothing. */
function wantsLight({ kvzId, kvzPlanConfigured, kvzActiveGroups }: PlanningCable): boolean {
  return !kvzId || !kvzPlanConfigured || kvzActiveGroups.length > 0;
}
