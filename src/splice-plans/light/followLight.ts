import type { CableEnd } from '../../core/contracts/cables.ts';
import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { groupBy } from '../../core/display/groupBy.ts';
import { createTubeWalk } from './followTube.ts';
import type { UnlitPoint } from './joinUnlit.ts';
import { type JudgedTubes, judgeTubes } from './judgeTubes.ts';
import { listLitFrom } from './listLitFrom.ts';
import { doesLeadOn, measureDistances } from './measureDistances.ts';
import { type Endpoint, indexUse, type PlanUse, type TubePlace, type UsedTube } from './PlanUse.ts';
import type { CablePaths } from './readPaths.ts';

export interface Surroundings {
  /** All cables of the project; none until they are known. */
  readonly network: readonly PlanningCable[] | undefined;
  /** Where the tubes lead to by the plans in force, by the id of their cable. */
  readonly paths: ReadonlyMap<string, CablePaths>;
  /** Drafts that come into force together with this one. */
  readonly together?: readonly PlanUse[];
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
  /** One may be named several times, for several of its tubes. */
  readonly unlitPoints: readonly UnlitPoint[];
  /** Ids of the tubes that are wanted further on and get none. */
  readonly unlitTubes: ReadonlySet<string>;
}

/** Where light goes by the plan of a closure or POP, and who gets none: it ends in reserve here, or had ended before. */
export function followLight(use: PlanUse, { network: known, paths, together = [] }: Surroundings): Light {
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
  const { darkSources, isDark, isTarget, findKeeper } = judged;

  const leadsOn = (tube: UsedTube) => onward.has(tube.connectionId) || isTarget(tube);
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
  const partlyById = groupBy(
    unlit.filter(({ endpoint }) => !isCutOff(endpoint)),
    ({ endpoint }) => endpoint.id,
  );
  const partly = [...partlyById].flatMap(([id, ofPoint]) => {
    const among = listFeeders(id, network, distances);
    return ofPoint.map(({ endpoint, keptAt, cableId, number }): UnlitPoint => {
      const tubes = { cable: cableById.get(cableId), among, numbers: [number] };
      // Where nothing has light, it doesn't matter which tube it is.
      return lacksPop ? { endpoint, keptAt } : { endpoint, keptAt, tubes };
    });
  });
  return {
    ownerId,
    lacksPop,
    onward,
    darkSources,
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
  tube: UsedTube,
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

/** The cables that can bring a cabinet or closure its light. */
function listFeeders(
  id: string,
  network: readonly PlanningCable[],
  distances: ReadonlyMap<string, number>,
): readonly PlanningCable[] {
  const isFed = (cable: PlanningCable, { endpoint }: CableEnd) =>
    endpoint.id === id && (endpoint.type === 'KVZ' || !doesLeadOn(cable, id, distances));
  return network.filter((cable) => cable.ends.some((end) => isFed(cable, end)));
}

/** The cables as they will lie with these plans: some of them belong to a change of the network. */
function foreseeNetwork(
  network: readonly PlanningCable[],
  uses: readonly PlanUse[],
): readonly PlanningCable[] {
  const ownerIds = new Set(uses.map(({ ownerId }) => ownerId));
  const others = network.filter(({ ends }) => !ends.some(({ endpoint }) => ownerIds.has(endpoint.id)));
  const own = new Map(uses.flatMap(({ cables }) => cables).map((cable) => [cable.id, cable]));
  return [...others, ...own.values()];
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
