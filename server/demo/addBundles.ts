/*
 * Creates three duct bundles and then puts both ends of one cable into the first duct of the first
 * bundle. Locations are found by number or designation, so the manholes, cabinets, POPs and cables
 * have to be in the site before this runs. The three bundles share one change, dated 60 days back.
 */
import { COLOR_CODES } from '../../src/core/contracts/enumerations.ts';
import { createBundle } from '../changes/createBundle.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import type { Demo } from './Demo.ts';

/**
 * Adds bundles of ducts, one with more ducts than fit on a page. Another bundle contains the first cable to KVz 1.
 */
export function addBundles({ site, by, office }: Demo): void {
  const change = by(office, 60);
  const schachtId = (number: string) => findDemoRecord(site.schachts, 'number', number).id;
  const bundle = createBundle(site, change, {
    designation: 'MRV 14 Aue',
    ductCount: 14,
    diameter: 10,
    note: null,
    locations: [
      { type: 'SCHACHT', id: schachtId('S1') },
      { type: 'KVZ', id: findDemoRecord(site.kvz, 'number', 'KVz 1').id },
      { type: 'POP', id: findDemoRecord(site.pops, 'designation', 'PoP Aue').id },
    ],
    extraMarkings: [
      { color: 'RED', identifier: 'Ring' },
      { color: 'GREEN', identifier: 'Doppelring' },
    ],
  });
  createBundle(site, change, {
    designation: 'MRV 12 Wiesenweg',
    ductCount: 12,
    diameter: 7,
    note: 'Rohr 12 gequetscht',
    locations: [{ type: 'SCHACHT', id: schachtId('S2') }],
    extraMarkings: [],
  });
  // The bundles have ductCount less 12 extra markings: 2 for 14 ducts, none for 12 and 28 for 40.
  // Colours repeat after twelve: index 12 gives 12 % 12 = 0, so Ring 13 has the colour of Ring 1.
  createBundle(site, change, {
    designation: 'MRV 40 Uferweg',
    ductCount: 40,
    diameter: 7,
    note: null,
    locations: [3, 4, 5, 6].map((number) => ({ type: 'SCHACHT', id: schachtId(`S${number}`) })),
    extraMarkings: Array.from({ length: 28 }, (_, index) => ({
      color: COLOR_CODES[index % 12] ?? 'RED',
      identifier: `Ring ${index + 1}`,
    })),
  });
  // Both ends point to the same duct. They would be left without a duct if the bundle had none.
  for (const end of findDemoRecord(site.cables, 'cableDesignation', 'VK 1 Lindenallee').ends) {
    end.microductId = bundle.ducts[0]?.id ?? null;
  }
}
