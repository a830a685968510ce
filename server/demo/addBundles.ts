import { createBundle } from '../changes/createBundle.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import type { Demo } from './Demo.ts';

/** Two bundles of ducts; the first cable to KVz 1 lies in one of them. */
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
  for (const end of findDemoRecord(site.cables, 'cableDesignation', 'VK 1 Lindenallee').ends) {
    end.microductId = bundle.ducts[0]?.id ?? null;
  }
}
