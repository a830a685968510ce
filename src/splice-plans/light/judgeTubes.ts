import type { PlanningTube } from '../../core/contracts/networkPlanning.ts';
import type { createTubeWalk, TubeEnd } from './followTube.ts';
import type { Endpoint, TubeUse } from './TubeUse.ts';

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
  { ownerId, cables, tubes, reserved, splices }: TubeUse,
  followTube: ReturnType<typeof createTubeWalk>,
  litFromHere: ReadonlySet<string>,
): JudgedTubes {
  const ends = new Map(tubes.map((tube) => [tube.id, followTube(tube, ownerId)]));
  const tubeById = new Map(tubes.map((tube) => [tube.id, tube]));
  const partners = new Map<string, PlanningTube | undefined>();
  for (const { sourceTubeId, targetTubeId = '' } of splices) {
    const [source, target] = [sourceTubeId, targetTubeId].map((id) => tubeById.get(id));
    if (target) partners.set(sourceTubeId, target).set(target.id, source);
  }
  const targets = new Set(splices.map(({ targetTubeId }) => targetTubeId));
  const here = cables.flatMap(({ ends: [a, b] }) => [a, b]).find((end) => end?.endpoint.id === ownerId);

  const bringsLight = ({ id, connectionId }: PlanningTube) => {
    const type = ends.get(id)?.type;
    return type === 'LIT' || (type === 'OPEN' && !litFromHere.has(connectionId));
  };
  const isLit = (tube: PlanningTube) => {
    const partner = partners.get(tube.id);
    return bringsLight(tube) || (partner !== undefined && bringsLight(partner));
  };
  return {
    endOf: ({ id }) => ends.get(id),
    isLit,
    isDark: (tube) => reserved.has(tube.id) || (partners.has(tube.id) && !isLit(tube)),
    isTarget: ({ id }) => targets.has(id),
    findKeeper({ id }) {
      if (reserved.has(id)) return here?.endpoint;
      const kept = [id, partners.get(id)?.id ?? ''].map((tubeId) => ends.get(tubeId));
      return kept.find((end) => end?.type === 'KEPT')?.point;
    },
  };
}
