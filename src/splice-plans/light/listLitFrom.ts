import type { CableEnd } from '../../core/contracts/cables.ts';
import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { measureDistances } from './measureDistances.ts';

/** Ids of the cables of a closure whose other end has no way to a POP but through here. */
export function listLitFrom(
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
