import type { KnownCable } from './cableTwins.ts';
import { nameCableBesideEnds } from './nameCable.ts';
import { compareNames } from './naturalCompare.ts';

/** Sorts all cables of a project like its cable list. */
export function sortCables<Cable extends KnownCable>(cables: readonly Cable[]): Cable[] {
  return cables
    .map((cable) => ({ cable, id: cable.id, name: nameCableBesideEnds(cable, cables) }))
    .sort(compareNames)
    .map(({ cable }) => cable);
}
