import type { CableAllocations, CableEnd } from '../../core/contracts/cables.ts';
import type { PlanningCable, PlanningTube } from '../../core/contracts/networkPlanning.ts';
import { groupBy } from '../../core/display/groupBy.ts';
import { doesLeadOn, measureDistances } from './measureDistances.ts';

/** How a closure or POP uses the tubes of its cables, saved or about to be. */
export interface TubeUse {
  /** Of the closure or POP. */
  readonly ownerId: string;
  readonly cables: readonly PlanningCable[];
  readonly tubes: readonly PlanningTube[];
  /** Ids of the tubes in reserve. */
  readonly reserved: ReadonlySet<string>;
  /** Those at a POP have no target. */
  readonly splices: readonly { readonly sourceTubeId: string; readonly targetTubeId?: string }[];
}

export interface Surroundings {
  /** All cables of the project. */
  readonly network: readonly PlanningCable[];
  /** What the plan in force at a cable's other end does with its tubes, by the cable's id. */
  readonly usesBeyond: ReadonlyMap<string, Pick<CableAllocations['plans'][number], 'assigned' | 'reserved'>>;
}

/** A cabinet or closure without light. */
export interface UnlitPoint {
  readonly endpoint: Endpoint;
  /** Those that are dark there, where it isn't the whole point. */
  readonly tubes?: { readonly cable: PlanningCable; readonly numbers: readonly number[] };
  /** The closure or POP that keeps in reserve what is spliced on to it. */
  readonly keptAt: Endpoint | undefined;
}

type Endpoint = Pick<CableEnd['endpoint'], 'id' | 'label' | 'address'>;

export interface Light {
  /** Ids of the cables that take it further. */
  readonly onward: ReadonlySet<string>;
  /** Ids of the tubes that bring none: kept in reserve at their other end, or lit only from here. */
  readonly darkSources: ReadonlySet<string>;
  readonly unlitPoints: readonly UnlitPoint[];
  /** Ids of the tubes that are wanted further on and get none. */
  readonly unlitTubes: ReadonlySet<string>;
}

/** Where light goes by the plan of a closure or POP, and who gets none: it ends in reserve here, or had ended before. */
export function followLight(use: TubeUse, { network, usesBeyond }: Surroundings): Light {
  const { ownerId, cables, tubes, reserved, splices } = use;
  const tubesByCable = groupBy(tubes, ({ connectionId }) => connectionId);
  const farEndOf = ({ ends }: PlanningCable) =>
    ends.find(({ endpoint }) => endpoint.id !== ownerId)?.endpoint;
  const sources = new Map(splices.map(({ sourceTubeId, targetTubeId }) => [targetTubeId, sourceTubeId]));
  const distances = measureDistances(network);

  /** By the id of a tube that arrives dark. */
  const keptAt = new Map(
    cables.flatMap((cable) => {
      const kept = new Set(usesBeyond.get(cable.id)?.reserved);
      const own = tubesByCable.get(cable.id) ?? [];
      return own.filter(({ number }) => kept.has(number)).map(({ id }) => [id, farEndOf(cable)] as const);
    }),
  );
  const litFromHere = listLitFrom(ownerId, cables, network, distances);
  const wantingIds = new Set(tubes.flatMap((tube) => (litFromHere.has(tube.connectionId) ? [tube.id] : [])));
  const joinedInVain = new Set(
    splices
      .map(({ sourceTubeId, targetTubeId = '' }) => [sourceTubeId, targetTubeId])
      .flatMap((pair) => (pair.every((id) => wantingIds.has(id)) ? pair : [])),
  );
  const isDark = ({ id }: PlanningTube) =>
    reserved.has(id) || joinedInVain.has(id) || keptAt.has(sources.get(id) ?? '');

  const onward = new Set(cables.filter((cable) => doesLeadOn(cable, ownerId, distances)).map(({ id }) => id));
  const leading = cables.flatMap((cable) => {
    const own = tubesByCable.get(cable.id) ?? [];
    const leadsOn = onward.has(cable.id) || own.some(({ id }) => sources.has(id));
    const dark = leadsOn ? own.filter(isDark) : [];
    return dark.length > 0 ? [{ cable, dark, isWhole: dark.length === own.length }] : [];
  });

  const darkCables = new Set(leading.filter(({ isWhole }) => isWhole).map(({ cable }) => cable.id));
  const stillLit = measureDistances(network.filter(({ id }) => !darkCables.has(id)));
  const isCutOff = ({ id }: Endpoint) => (distances.get(id) ?? 0) > 0 && !stillLit.has(id);

  const isWanted = ({ id, kvzId, kvzActiveGroups }: PlanningCable, tube: PlanningTube) =>
    sources.has(tube.id) ||
    (kvzId ? kvzActiveGroups : (usesBeyond.get(id)?.assigned ?? [])).includes(tube.number);
  const unlit = leading.flatMap(({ cable, dark }) => {
    const endpoint = farEndOf(cable);
    if (!endpoint) return [];
    const isWhole = !cable.kvzId && isCutOff(endpoint);
    const wanted = isWhole ? dark : dark.filter((tube) => isWanted(cable, tube));
    const source = wanted.map(({ id }) => keptAt.get(sources.get(id) ?? '')).find(Boolean);
    return wanted.length > 0 ? [{ cable, endpoint, wanted, keptAt: source }] : [];
  });
  const wholly = listEnds(network.filter(wantsLight))
    .filter(isCutOff)
    .map((endpoint) => ({
      endpoint,
      keptAt: unlit.find((next) => next.endpoint.id === endpoint.id)?.keptAt,
    }));
  const partly = unlit
    .filter(({ endpoint }) => !isCutOff(endpoint))
    .map(({ cable, endpoint, wanted, keptAt }) => ({
      endpoint,
      tubes: { cable, numbers: wanted.map(({ number }) => number) },
      keptAt,
    }));
  return {
    onward,
    darkSources: new Set([...keptAt.keys(), ...wantingIds]),
    unlitPoints: [...wholly, ...partly],
    unlitTubes: new Set(unlit.flatMap(({ wanted }) => wanted.map(({ id }) => id))),
  };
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
