import type { KnownCable } from '../../core/display/cableTwins.ts';
import { groupBy } from '../../core/display/groupBy.ts';
import type { CableReach } from '../../core/display/nameTube.ts';
import type { Endpoint } from './PlanUse.ts';

/** A cabinet or closure without light. */
export interface UnlitPoint extends UnlitPart {
  readonly endpoint: Endpoint;
}

interface UnlitPart {
  /** Those that are dark there, where it isn't the whole point. */
  readonly tubes?: UnlitTubes;
  /** The closure or POP that keeps in reserve what leads to it. */
  readonly keptAt?: Endpoint | undefined;
}

interface UnlitTubes {
  readonly cable: (KnownCable & CableReach) | undefined;
  /** All cables that could bring the point its light, to tell this one from them. */
  readonly among?: readonly KnownCable[];
  readonly numbers: readonly number[];
}

export interface JoinedPoint {
  readonly endpoint: Endpoint;
  readonly parts: readonly UnlitPart[];
}

/**
 * Names each point once, whatever several tubes or plans say of it: as a whole where one of them does, else by its cables and
 * by what keeps their light.
 */
export function joinUnlit(points: readonly UnlitPoint[]): readonly JoinedPoint[] {
  return [...groupBy(points, ({ endpoint }) => endpoint.id).values()].flatMap((same) => {
    const isWhole = same.some(({ tubes }) => !tubes);
    const parts = isWhole ? [{ keptAt: same.find(({ keptAt }) => keptAt)?.keptAt }] : joinTubes(same);
    return same.slice(0, 1).map(({ endpoint }) => ({ endpoint, parts }));
  });
}

function joinTubes(parts: readonly UnlitPart[]): readonly UnlitPart[] {
  const single = parts.flatMap(({ tubes, keptAt }) =>
    tubes ? tubes.numbers.map((number) => ({ tubes, number, keptAt })) : [],
  );
  // Who knows what keeps its light says more of a tube than who doesn't.
  const once = [...groupBy(single, ({ tubes, number }) => `${tubes.cable?.id} ${number}`).values()].flatMap(
    (same) => same.find(({ keptAt }) => keptAt) ?? same.slice(0, 1),
  );
  const groups = groupBy(once, ({ tubes, keptAt }) => `${tubes.cable?.id} ${keptAt?.id}`);
  return [...groups.values()].flatMap((group) => {
    const numbers = group.map(({ number }) => number).toSorted((a, b) => a - b);
    return group.slice(0, 1).map(({ tubes, keptAt }) => ({ tubes: { ...tubes, numbers }, keptAt }));
  });
}
