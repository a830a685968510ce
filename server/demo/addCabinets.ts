/*
 * Fills the site with cabinets under a single change, dated 60 days back. Other demo steps find
 * them by numbers such as "KVz 1", so they depend on this format.
 */
import { createKvz } from '../changes/createKvz.ts';
import type { Demo } from './Demo.ts';
import { nowhere, placeOnMap } from './placeOnMap.ts';

/** Adds KVz 1 to 53, and a cabinet with an id in place of its number. */
export function addCabinets({ site, by, office }: Demo): void {
  const change = by(office, 60);
  // KVz 1 is placed with 11 and KVz 53 with 63, which leaves 10 to the cabinet after the loop. KVz
  // 2 has no position.
  for (let number = 1; number <= 53; number += 1) {
    const street = number <= 9 ? 'Lindenallee' : 'Gartenstraße';
    createKvz(site, change, {
      number: `KVz ${number}`,
      address: `${street} ${number}`,
      plannedCassettes: number === 1 ? 12 : 4,
      ...(number === 2 ? nowhere : placeOnMap(10 + number)),
    });
  }
  createKvz(site, change, {
    number: change.newId(),
    address: 'Am Anger 5',
    plannedCassettes: 4,
    ...placeOnMap(10),
  });
}
