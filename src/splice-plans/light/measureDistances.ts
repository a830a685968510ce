import type { CableEnd } from '../../core/contracts/cables.ts';
import { groupBy } from '../../core/display/groupBy.ts';

type Distances = ReadonlyMap<string, number>;

interface Laid {
  readonly ends: readonly { readonly endpoint: Pick<CableEnd['endpoint'], 'id' | 'type'> }[];
}

/**
 * How many cables lie between each point and the nearest POP. What no POP can reach has no entry. A cabinet is an end: no
 * light goes on from there.
 */
export function measureDistances(cables: readonly Laid[]): Distances {
  const points = cables.flatMap(({ ends }) =>
    ends.map(({ endpoint }) => ({ ...endpoint, beyond: ends.map((end) => end.endpoint.id) })),
  );
  const steps = groupBy(points, ({ id }) => id);
  const distances = new Map(points.filter(({ type }) => type === 'POP').map(({ id }) => [id, 0]));
  // Grows while it is walked through: the nearest points come first.
  for (const [id, distance] of distances) {
    for (const { type, beyond } of steps.get(id) ?? []) {
      if (type === 'KVZ') continue;
      for (const next of beyond) if (!distances.has(next)) distances.set(next, distance + 1);
    }
  }
  return distances;
}

/** Whether a cable takes light further, seen from the closure or POP where it is spliced. */
export function doesLeadOn({ ends }: Laid, hereId: string, distances: Distances): boolean {
  const here = distances.get(hereId);
  return ends.some(
    ({ endpoint: { id, type } }) => type === 'KVZ' || (here !== undefined && (distances.get(id) ?? 0) > here),
  );
}
