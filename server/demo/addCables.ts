/*
 * Lays ten cables between POPs, closures and cabinets, which are looked up by name and so have to
 * exist already. The drums named here must be in the company's stock, too. The cables share one
 * change, and the order of the calls decides their line identifiers.
 */
import { createCable, type NewCable } from '../changes/createCable.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import type { Demo } from './Demo.ts';

/** Adds the trunk cables (HK) from the POPs to the closures, and the distribution cables (VK) from there on. */
export function addCables({ site, company, by, office }: Demo): void {
  const change = by(office, 60);
  const pop = (name: string) =>
    ({ kind: 'Pop', id: findDemoRecord(site.pops, 'designation', name).id }) as const;
  const muffe = (name: string) =>
    ({ kind: 'Muffe', id: findDemoRecord(site.muffen, 'designation', name).id }) as const;
  const kvz = (name: string) => ({ kind: 'Kvz', id: findDemoRecord(site.kvz, 'number', name).id }) as const;
  const drum = (number: string) => findDemoRecord(company.drums, 'drumNumber', number).id;

  // Counts the calls of `lay`, giving L-1 to L-10. A call inserted in between shifts the
  // identifiers of the cables after it.
  let line = 0;
  // Without a count, the cable gets no construction at all. The extra fields are spread last, so a
  // designation among them would win over the parameter.
  const lay = (
    a: NewCable['a'],
    b: NewCable['b'],
    rezizCount: number | null,
    cableDesignation: string | null,
    fields: NewCable['fields'] = {},
  ) => {
    line += 1;
    createCable(site, change, {
      a,
      b,
      lineIdentifier: `L-${line}`,
      construction: rezizCount === null ? null : { rezizCount, fibersPerTube: 12 },
      fields: { cableDesignation, ...fields },
    });
  };
  lay(pop('PoP Aue'), muffe('M1'), 288, 'HK 1 Bahnhofstraße', {
    origin: 'POP',
    cableColor: 'BLUE',
    cableDrumId: drum('DR-288-01'),
  });
  lay(pop('PoP Aue'), muffe('M2'), 72, 'HK 2 Wiesenweg', { origin: 'POP', cableColor: 'GREEN' });
  lay(muffe('M1'), kvz('KVz 1'), 96, 'VK 1 Lindenallee', {
    cableColor: 'YELLOW',
    cableDrumId: drum('DR-96-01'),
  });
  lay(muffe('M1'), kvz('KVz 1'), 48, 'VK 2 Lindenallee', { cableColor: 'RED' });
  lay(muffe('M1'), kvz('KVz 3'), 24, 'VK 3 Lindenallee', { cableDrumId: drum('DR-24-01') });
  lay(muffe('M1'), muffe('M2'), 96, 'VK 4 Wiesenweg', { cableColor: 'VIOLET' });
  // Has neither construction nor designation, so it can be told apart just by its ends and its
  // identifier L-7.
  lay(muffe('M1'), muffe('M3'), null, null);
  // Side A is M3 here, the reverse of the cable before. The house drops in M3 name this cable as
  // their source, so the designation has to match there.
  lay(muffe('M3'), muffe('M1'), 48, 'Altkabel 7', { origin: 'POP', legacyLabel: true });
  lay(pop('MFG Süd'), muffe('M4'), 48, 'HK 3 Südring', { origin: 'POP' });
  lay(muffe('M4'), kvz('KVz 4'), 48, 'VK 5 Gartenstraße');
}
