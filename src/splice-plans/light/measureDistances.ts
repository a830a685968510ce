import type { CableEnd } from '../../core/contracts/cables.ts';

type Distances = ReadonlyMap<string, number>;

interface Laid {
  readonly ends: readonly { readonly endpoint: Pick<CableEnd['endpoint'], 'id' | 'type'> }[];
}

/**
 * How many cables lie between each point and the nearest POP. What no POP can reach has no entry. A cabinet is an end: no
 * light goes on from there.
 */
export function measureDistances(cables: readonly Laid[]): Distances {
  const neighbours = new Map<string, string[]>();
  const distances = new Map<string, number>();
  for (const { ends } of cables) {
    for (const { endpoint } of ends) {
      if (endpoint.type === 'POP') distances.set(endpoint.id, 0);
      if (endpoint.type === 'KVZ') continue;
      const beyond = ends.map((end) => end.endpoint.id).filter((id) => id !== endpoint.id);
      neighbours.set(endpoint.id, [...(neighbours.get(endpoint.id) ?? []), ...beyond]);
    }
  }
  // Grows while it is walked through: the nearest points come first.
  for (const [id, distance] of distances) {
    for (const neighbour of neighbours.get(id) ?? []) {
      if (!distances.has(neighbour)) distances.set(neighbour, distance + 1);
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
