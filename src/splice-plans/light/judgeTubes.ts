import type { PlanningTube } from '../../core/contracts/networkPlanning.ts';
import type { createTubeWalk, TubeEnd } from './followTube.ts';
import type { Endpoint, IndexedUse } from './TubeUse.ts';

/** Which tubes at a closure or POP have light by its plan. */
export interface JudgedTubes {
  readonly endOf: (tube: PlanningTube) => TubeEnd | undefined;
  /** It brings light, or is spliced to one that does. */
  readonly isLit: (tube: PlanningTube) => boolean;
  /** It is in reserve, or spliced to one that brings no light either. What isn't decided yet isn't dark. */
  readonly isDark: (tube: PlanningTube) => boolean;
  /** It takes on what another one brings. */
  readonly isTarget: (tube: PlanningTube) => boolean;
  /** Where the light of a dark tube is kept in reserve, if it is. */
  readonly findKeeper: (tube: PlanningTube) => Endpoint | undefined;
}

export function judgeTubes(
  { ownerId, cables, tubes, reserved, splices, tubeById, partners }: IndexedUse,
  followTube: ReturnType<typeof createTubeWalk>,
  litFromHere: ReadonlySet<string>,
): JudgedTubes {
  const ends = new Map(tubes.map((tube) => [tube.id, followTube(tube, ownerId)]));
  const targets = new Set(splices.map(({ targetTubeId }) => targetTubeId));
  const here = cables.flatMap(({ ends: [a, b] }) => [a, b]).find((end) => end?.endpoint.id === ownerId);
  const findPartner = ({ id }: PlanningTube) => tubeById.get(partners.get(id) ?? '');

  const bringsLight = ({ id, connectionId }: PlanningTube) => {
    const type = ends.get(id)?.type;
    return type === 'LIT' || (type === 'OPEN' && !litFromHere.has(connectionId));
  };
  const isLit = (tube: PlanningTube) => {
    const partner = findPartner(tube);
    return bringsLight(tube) || (partner !== undefined && bringsLight(partner));
  };
  return {
    endOf: ({ id }) => ends.get(id),
    isLit,
    isDark: (tube) => reserved.has(tube.id) || (findPartner(tube) !== undefined && !isLit(tube)),
    isTarget: ({ id }) => targets.has(id),
    findKeeper(tube) {
      if (reserved.has(tube.id)) return here?.endpoint;
      const kept = [tube, findPartner(tube)].map((either) => ends.get(either?.id ?? ''));
      return kept.find((end) => end?.type === 'KEPT')?.point;
    },
  };
}
