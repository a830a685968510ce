import { findDemoRecord } from '../../server/findDemoRecord.ts';
import { addImport } from '../../server/project-imports/changeImport.ts';
import { type Concept, toWorkbook } from '../../server/project-imports/samples/Concept.ts';
import { soundConcept } from '../../server/project-imports/samples/soundConcept.ts';
import type { Store } from '../../server/Store.ts';

const cabinets = Array.from({ length: 300 }, (_, at) => at + 1);

/** An import of so many cabinets, each with a cable of its own from the POP. Gives its address. */
export function addLargeImport(store: Store): string {
  const { records } = store;
  const office = findDemoRecord(records.users, 'login', 'office');
  const concept: Concept = {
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
  };
  const { id } = addImport(records, office.companyId, store.changeBy(office), toWorkbook(concept));
  return `/projects/import/${id}`;
}
