/*
 * Creates the manholes first and the closures afterwards, since a closure needs the id of its
 * manhole. M1 and M4 share S1, M2 is in the manhole without a number, and M3 is in S2.
 */
import { createMuffe } from '../changes/createMuffe.ts';
import { createSchacht } from '../changes/createSchacht.ts';
import type { Demo } from './Demo.ts';
import { nowhere, placeOnMap } from './placeOnMap.ts';

/** Adds manholes, most of them empty, and closures. M3 supplies only houses. */
export function addClosures({ site, by, office }: Demo): void {
  const change = by(office, 60);
  // An empty note is stored as null. The record is returned because the closures need its id.
  const addSchacht = (
    number: string | undefined,
    address: string,
    place: typeof nowhere | Place,
    note = '',
  ) => createSchacht(site, change, { number, address, note: note || null, ...place });
  const schacht1 = addSchacht('S1', 'Auenstraße 4', placeOnMap(2), 'Deckel schwer, zu zweit öffnen');
  const schacht2 = addSchacht('S2', 'Wiesenweg 9', nowhere);
  const unnumbered = addSchacht(undefined, 'Wiesenweg 20', placeOnMap(5));
  // The bundle for Uferweg looks up S3 to S6 by number, so the loop has to cover these.
  for (let number = 3; number <= 26; number += 1) {
    addSchacht(`S${number}`, `Uferweg ${number}`, placeOnMap(number));
  }

  // Refers to the source cable by designation rather than by id, as that cable is laid after the
  // closures exist.
  const houseDrop = (sourceTube: number, targetLabel: string) => ({
    id: change.newId(),
    sourceCable: 'Altkabel 7',
    sourceTube,
    fibers: 4,
    targetLabel,
    note: null,
  });
  createMuffe(site, change, schacht1.id, 'M1');
  createMuffe(site, change, unnumbered.id, 'M2');
  createMuffe(site, change, schacht2.id, 'M3', [houseDrop(1, 'Wiesenweg 11'), houseDrop(2, 'Wiesenweg 13')]);
  createMuffe(site, change, schacht1.id, 'M4');
}

type Place = ReturnType<typeof placeOnMap>;
