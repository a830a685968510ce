/*
 * Records the progress of the crews at cabinets, closures and cable ends. The three parts don't
 * depend on each other, but the cabinets, closures, cables and users have to exist. Progress goes
 * through the change functions, which are told the version they start from, while assignees are
 * set directly on the records.
 */
import { OfflineKvzChecklistCode } from '../../src/core/contracts/enumerations.ts';
import { changeCableEnd } from '../changes/changeCableEnd.ts';
import { countKvzCassettes, tickKvzItem } from '../changes/changeKvz.ts';
import { changeDirection, chooseMuffeCassettes, tickMuffeItem } from '../changes/changeMuffe.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import type { KvzRecord } from '../records/network.ts';
import type { Demo } from './Demo.ts';

/** Adds the checklist items, cassettes and cable markers that crews have recorded so far. */
export function addFieldWork(demo: Demo): void {
  workAtCabinets(demo);
  workAtClosures(demo);
  measureCables(demo);
}

/**
 * Crews tick the items in this order, so changing the order of the options changes which items are
 * ticked at a partly finished cabinet.
 */
const codes = OfflineKvzChecklistCode.options;

function workAtCabinets({ records, site, by, crew1 }: Demo): void {
  const kvz = (number: number) => findDemoRecord(site.kvz, 'number', `KVz ${number}`);
  // Ticks the first `count` items. Version 0 fits because no item is ticked twice at the same
  // cabinet.
  const tick = (cabinet: KvzRecord, count: number) => {
    for (const code of codes.slice(0, count)) {
      tickKvzItem(site, cabinet, by(crew1, 3), code, { completed: true, version: 0 });
    }
  };
  // Passes the planned number on unchanged, since the call takes both numbers.
  const mount = (cabinet: KvzRecord, installedCassettes: number) => {
    const { plannedCassettes } = cabinet;
    countKvzCassettes(site, cabinet, by(crew1, 3), { plannedCassettes, installedCassettes, version: 0 });
  };

  tick(kvz(1), 2);
  mount(kvz(1), 5);
  tick(kvz(3), 1);
  for (let number = 4; number <= 53; number += 1) {
    // KVz 50 is completed today, in `addWorkOfToday`.
    if (number === 50) continue;
    // KVz 4 and the multiples of 5 are finished, with the planned cassettes mounted and the whole
    // checklist ticked. KVz 6, 11, 16 and so on up to 51 have three ticks, and the others in this
    // range stay untouched.
    const isDone = number === 4 || number % 5 === 0;
    if (isDone) mount(kvz(number), kvz(number).plannedCassettes);
    if (isDone) tick(kvz(number), codes.length);
    else if (number % 5 === 1) tick(kvz(number), 3);
  }
  kvz(1).assigneeId = crew1.id;
  kvz(4).assigneeId = crew1.id;
  // This user has left the company, but still has work assigned.
  kvz(8).assigneeId = findDemoRecord(records.users, 'login', 'former').id;
}

function workAtClosures({ site, by, crew1 }: Demo): void {
  const [m1, m4] = [
    findDemoRecord(site.muffen, 'designation', 'M1'),
    findDemoRecord(site.muffen, 'designation', 'M4'),
  ];
  tickMuffeItem(site, m1, by(crew1, 8), 'ENCLOSURE', { completed: true, version: 0 });
  chooseMuffeCassettes(site, m1, by(crew1, 8), { installedCassettes: 12, version: 0 });
  // Both cables end at M1, so a direction is found for each by the cable's id.
  for (const name of ['HK 1 Bahnhofstraße', 'VK 1 Lindenallee']) {
    const cable = findDemoRecord(site.cables, 'cableDesignation', name);
    const direction = found(m1.works.find(({ cableId }) => cableId === cable.id));
    changeDirection(site, m1, direction, by(crew1, 7), { prepared: true, version: direction.version });
  }
  m4.assigneeId = crew1.id;
}

function measureCables({ site, by, crew2 }: Demo): void {
  // An end without a marker is passed over, as with VK 2, where side B stays unmeasured. `labels`
  // lists the sides that have a label: VK 1 gets markers 20 and 120.5, but a label just at side A.
  const measure = (name: string, markerA: number, markerB?: number, labels = 'AB') => {
    const cable = findDemoRecord(site.cables, 'cableDesignation', name);
    for (const end of cable.ends) {
      const marker = end.side === 'A' ? markerA : markerB;
      if (marker === undefined) continue;
      const physicalLabelInstalled = labels.includes(end.side);
      changeCableEnd(site, cable, end, by(crew2, 4), {
        marker,
        physicalLabelInstalled,
        version: end.version,
      });
    }
  };
  measure('HK 1 Bahnhofstraße', 1000, 1385);
  measure('HK 2 Wiesenweg', 40, 395.25);
  measure('VK 1 Lindenallee', 20, 120.5, 'A');
  measure('VK 2 Lindenallee', 310);
  measure('VK 3 Lindenallee', 500, 620);
  measure('Altkabel 7', 12, 90);

  // Has to follow the measuring, so that `end.version` includes the change made there. The second
  // end then gets an issue in addition to its measurement.
  const former = findDemoRecord(site.cables, 'cableDesignation', 'Altkabel 7');
  const [, end] = former.ends;
  const markerIssue = 'Metrierung nicht lesbar';
  changeCableEnd(site, former, end, by(crew2, 4), { markerIssue, version: end.version });
}
