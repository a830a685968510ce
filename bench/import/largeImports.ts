import { findDemoRecord } from '../../server/findDemoRecord.ts';
import { addImport } from '../../server/project-imports/changeImport.ts';
import { type Concept, toWorkbook } from '../../server/project-imports/samples/Concept.ts';
import { soundConcept } from '../../server/project-imports/samples/soundConcept.ts';
import type { Store } from '../../server/Store.ts';

const count = (most: number) => Array.from({ length: most }, (_, at) => at + 1);
const cabinets = count(300);
const manholes = count(2500);

/** Adds an import with 300 cabinets, each with a separate cable from the POP. Returns the path of its screen. */
export function addLargeImport(store: Store): string {
  return addConcept(store, {
    ...soundConcept,
    KVz: cabinets.map((at) => [
      ...[`KVz-${at}`, `KVz ${at}`, `Erlenweg ${at}`, 'Musterstadt', 'Gr. 1', 2, 24, 2, 12, 20, ''],
    ]),
    Cables: cabinets.map((at) => [
      ...[
        `K-${at}`,
        `VK ${at} Erlenweg`,
        24,
        'Verteilerkabel',
        'schwarz',
        '12x7 gelb',
        12,
        7,
        'gelb',
        95,
        '',
      ],
    ]),
    Connections: cabinets.map((at) => [
      ...[`K-${at}`, 'PoP', 'P-1', 'KVz', `KVz-${at}`, 'DIRECT', '', 'CONFIRMED'],
    ]),
    Schacht: [],
    Muffe: [],
    SpliceMap: [],
    EVSSpliceMap: [],
  });
}

/**
 * Adds an import with 5,000 issues: manholes without an address, and closures in manholes that don't exist. Returns
 * the path of its screen.
 */
export function addFaultyImport(store: Store): string {
  return addConcept(store, {
    ...soundConcept,
    Schacht: [
      ...soundConcept.Schacht,
      ...manholes.map((at) => [`X-${at}`, `S-${1000 + at}`, '', 'Musterstadt', '', '', '', '']),
    ],
    Muffe: [
      ...soundConcept.Muffe,
      ...manholes.map((at) => [`Y-${at}`, `Z-${at}`, `M ${1000 + at}`, 'BRANCHING', '']),
    ],
  });
}

function addConcept(store: Store, concept: Concept): string {
  const { records } = store;
  const office = findDemoRecord(records.users, 'login', 'office');
  const { id } = addImport(records, office.companyId, store.changeBy(office), toWorkbook(concept));
  return `/projects/import/${id}`;
}
