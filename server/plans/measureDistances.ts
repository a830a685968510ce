import type { CableRecord } from '../records/network.ts';

/**
 * How many cables lie between each point and the nearest POP, by its id. What no POP can reach has no entry. A cabinet is an
 * end: nothing goes on from there.
 */
export function measureDistances(cables: Iterable<CableRecord>): ReadonlyMap<string, number> {
  const cablesAt = new Map<string, CableRecord[]>();
  const distances = new Map<string, number>();
  for (const cable of cables) {
    for (const { point } of cable.ends) {
      if (point.kind === 'Pop') distances.set(point.id, 0);
      if (point.kind === 'Kvz') continue;
      const others = cablesAt.get(point.id);
      if (others) others.push(cable);
      else cablesAt.set(point.id, [cable]);
    }
  }
  // Grows while it is walked through: the nearest points come first.
  for (const [id, distance] of distances) {
    for (const { ends } of cablesAt.get(id) ?? []) {
      for (const { point } of ends) {
        if (!distances.has(point.id)) distances.set(point.id, distance + 1);
      }
    }
  }
  return distances;
}
