import type { CableEnd } from '../../src/core/contracts/cables.ts';

type Distances = ReadonlyMap<string, number>;

interface Laid {
  readonly ends: readonly { readonly endpoint: Pick<CableEnd['endpoint'], 'id' | 'type'> }[];
}

/**
 * How many cables lie between each point and the nearest POP. What no POP can reach has no entry. A cabinet is an end: no
 * light goes on from there.
 */
export function measureDistances(cables: readonly Laid[]): Distances {
  const cablesAt = new Map<string, Laid[]>();
  const distances = new Map<string, number>();
  for (const cable of cables) {
    for (const { endpoint } of cable.ends) {
      if (endpoint.type === 'POP') distances.set(endpoint.id, 0);
      if (endpoint.type === 'KVZ') continue;
      const others = cablesAt.get(endpoint.id);
      if (others) others.push(cable);
      else cablesAt.set(endpoint.id, [cable]);
    }
  }
  // Grows while it is walked through: the nearest points come first.
  for (const [id, distance] of distances) {
    for (const { ends } of cablesAt.get(id) ?? []) {
      for (const { endpoint } of ends) {
        if (!distances.has(endpoint.id)) distances.set(endpoint.id, distance + 1);
      }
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
