import type { CableRecord } from '../records/network.ts';

/**
 * Number of cables between each point and the nearest POP, by the point's id. Points without a connection to a POP
 * have no entry. A path never leads on through a cabinet.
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
  // The loop also visits the entries that it adds, which makes this a breadth-first search.
  for (const [id, distance] of distances) {
    for (const { ends } of cablesAt.get(id) ?? []) {
      for (const { point } of ends) {
        if (!distances.has(point.id)) distances.set(point.id, distance + 1);
      }
    }
  }
  return distances;
}
