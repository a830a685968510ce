import type { createTubeWalk, TubeEnd } from './followTube.ts';
import type { Endpoint, IndexedUse, UsedTube } from './PlanUse.ts';

/** Which tubes at a closure or POP have light by its plan. */
export interface JudgedTubes {
  readonly endOf: (tube: UsedTube) => TubeEnd | undefined;
  /** It brings light, or is spliced to one that does. */
  readonly isLit: (tube: UsedTube) => boolean;
  /** Those that aren't, by their ids, with the closure or POP that keeps their light in reserve, if one does. */
  readonly darkSources: ReadonlyMap<string, Endpoint | undefined>;
  /** It is in reserve, or spliced to one that brings no light either. What isn't decided yet isn't dark. */
  readonly isDark: (tube: UsedTube) => boolean;
  /** It takes on what another one brings. */
  readonly isTarget: (tube: UsedTube) => boolean;
  /** Where the light of a dark tube is kept in reserve, if it is. */
  readonly findKeeper: (tube: UsedTube) => Endpoint | undefined;
}

export function judgeTubes(
  use: IndexedUse,
  followTube: ReturnType<typeof createTubeWalk>,
  litFromHere: ReadonlySet<string>,
): JudgedTubes {
  const { ownerId, cables, tubes, reserved, splices, tubeById, partners } = use;
  const ends = new Map(tubes.map((tube) => [tube.id, followTube(tube, use)]));
  const targets = new Set(splices.map(({ targetTubeId }) => targetTubeId));
  const here = cables.flatMap(({ ends: [a, b] }) => [a, b]).find((end) => end?.endpoint.id === ownerId);
  const findPartner = ({ id }: UsedTube) => tubeById.get(partners.get(id) ?? '');

  const bringsLight = ({ id, connectionId }: UsedTube) => {
    const type = ends.get(id)?.type;
    return type === 'LIT' || (type === 'OPEN' && !litFromHere.has(connectionId));
  };
  const isLit = (tube: UsedTube) => {
    const partner = findPartner(tube);
    return bringsLight(tube) || (partner !== undefined && bringsLight(partner));
  };
  const darkSources = tubes
    .filter((tube) => !isLit(tube))
    .map(({ id }) => {
      const end = ends.get(id);
      return [id, end?.type === 'KEPT' ? end.point : undefined] as const;
    });
  return {
    endOf: ({ id }) => ends.get(id),
    isLit,
    darkSources: new Map(darkSources),
    isDark: (tube) => reserved.has(tube.id) || (findPartner(tube) !== undefined && !isLit(tube)),
    isTarget: ({ id }) => targets.has(id),
    findKeeper(tube) {
      if (reserved.has(tube.id)) return here?.endpoint;
      const kept = [tube, findPartner(tube)].map((either) => ends.get(either?.id ?? ''));
      return kept.find((end) => end?.type === 'KEPT')?.point;
    },
  };
}
