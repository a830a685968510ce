/*
 * Creates two POPs on the map at places 0 and 70, and gives the first two EVS, all with one change
 * by the office.
 */
import { createEvs, createPop } from '../changes/createPop.ts';
import type { Demo } from './Demo.ts';
import { placeOnMap } from './placeOnMap.ts';

/** Adds two POPs, the first of them with EVS. */
export function addPops({ site, by, office }: Demo): void {
  const change = by(office, 60);
  const pop = createPop(site, change, {
    designation: 'PoP Aue',
    address: 'Bahnhofstraße 1',
    note: 'Schlüssel bei der Hausverwaltung',
    ...placeOnMap(0),
  });
  createPop(site, change, {
    designation: 'MFG Süd',
    address: 'Südring 12',
    note: null,
    physicalType: 'MFG',
    ...placeOnMap(70),
  });
  // Sets the time on the record that was just created; EVS 2 gets none here.
  createEvs(site, change, pop.id, { number: 1, note: null }).occupancyConfirmedAt = change.at;
  createEvs(site, change, pop.id, { number: 2, note: null });
}
