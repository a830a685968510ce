/*
 * Fills the company's stock and then uses some of it in a project with one closure and two
 * cabinets. Receipts and the new drum go straight into the company's maps, while the project's
 * records are made and changed through the functions for changes. The project and the drum
 * DR-48-01 must exist already. Cables refer to their drum by id, and the markers at their ends
 * tell how much of it they took.
 */
import { changeCableEnd } from '../changes/changeCableEnd.ts';
import { countKvzCassettes } from '../changes/changeKvz.ts';
import { chooseMuffeCassettes } from '../changes/changeMuffe.ts';
import { createCable } from '../changes/createCable.ts';
import { createKvz } from '../changes/createKvz.ts';
import { createMuffe } from '../changes/createMuffe.ts';
import { createSchacht } from '../changes/createSchacht.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import type { Demo } from './Demo.ts';
import { nowhere } from './placeOnMap.ts';

/** Adds deliveries of cassettes, and a finished project that has used up most of a drum. */
export function addStock({ records, company, by, office, crew1, crew2 }: Demo): void {
  // Each receipt gets a change of its own, so its date and user come from the day on which it
  // arrived.
  const receive = (daysAgo: number, quantity: number, note: string | null) => {
    const { newId, at, userId } = by(office, daysAgo);
    const id = newId();
    company.cassetteReceipts.set(id, { id, quantity, note, createdAt: at, createdById: userId });
  };
  receive(88, 240, 'Lieferschein 4711');
  receive(12, 40, null);

  const change = by(office, 85);
  const project = findDemoRecord(records.projects, 'name', 'Hafenkante 2023');
  const nearlyEmpty = {
    id: change.newId(),
    drumNumber: 'DR-48-02',
    rezizCount: 48,
    initialMeters: 600,
    status: 'ACTIVE',
    version: 0,
    supplier: 'Kabelwerk Nord',
    note: 'Lagerplatz 3',
    createdAt: change.at,
  } as const;
  company.drums.set(nearlyEmpty.id, nearlyEmpty);

  const schacht = createSchacht(project, change, {
    number: 'S1',
    address: 'Kaistraße 2',
    note: null,
    ...nowhere,
  });
  const muffe = createMuffe(project, change, schacht.id, 'M1');
  chooseMuffeCassettes(project, muffe, by(crew1, 82), { installedCassettes: 12, version: 0 });
  const lay = (number: number, drumId: string, markers: readonly number[]) => {
    const kvz = createKvz(project, change, {
      number: `KVz ${number}`,
      address: `Kaistraße ${10 * number}`,
      plannedCassettes: 4,
      ...nowhere,
    });
    const counts = { plannedCassettes: 4, installedCassettes: 4, version: 0 };
    countKvzCassettes(project, kvz, by(crew1, 82), counts);
    const cable = createCable(project, change, {
      a: { kind: 'Muffe', id: muffe.id },
      b: { kind: 'Kvz', id: kvz.id },
      lineIdentifier: `L-${number}`,
      construction: { rezizCount: 48, fibersPerTube: 12 },
      fields: { cableDesignation: `VK ${number} Kaistraße`, cableDrumId: drumId },
    });
    for (const [index, marker] of markers.entries()) {
      // The first marker belongs to the first end and the next to the second. The version is read
      // from the end itself just before it is changed.
      const end = cable.ends[index === 0 ? 0 : 1];
      const input = { marker, physicalLabelInstalled: true, version: end.version };
      changeCableEnd(project, cable, end, by(crew2, 81), input);
    }
  };
  // The markers are 492.4 apart, which leaves 107.6 of the drum's 600 metres.
  lay(1, nearlyEmpty.id, [120, 612.4]);
  // With a single marker the second end is left as it is, so the markers don't yield a length for
  // this cable.
  lay(2, findDemoRecord(company.drums, 'drumNumber', 'DR-48-01').id, [40]);
}
