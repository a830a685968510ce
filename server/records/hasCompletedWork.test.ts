import { expect, it } from 'vitest';
import { createCable } from '../changes/createCable.ts';
import { makeDemoRecords } from '../demo/makeDemoRecords.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import { Store } from '../Store.ts';
import { hasCompletedWork } from './hasCompletedWork.ts';
import type { CableRecord, DirectionRecord } from './network.ts';

const store = new Store(undefined, (files) => makeDemoRecords('', files));
const site = findDemoRecord(store.records.projects, 'name', 'Auenviertel');
const muffe = findDemoRecord(site.muffen, 'designation', 'M2');
const kvz = findDemoRecord(site.kvz, 'number', 'KVz 17');

it.each<[string, (cable: CableRecord, direction: DirectionRecord) => object]>([
  ['a marker', ({ ends }) => Object.assign(ends[1], { marker: 0 })],
  ['a marker that can’t be read', ({ ends }) => Object.assign(ends[0], { markerIssue: 'Verdeckt' })],
  ['a label', ({ ends }) => Object.assign(ends[1], { physicalLabelInstalled: true })],
  ['a drum', (cable) => Object.assign(cable, { cableDrumId: 'drum' })],
  ['a length', (_, direction) => Object.assign(direction, { cableLength: 12 })],
  ['a prepared end', (_, direction) => Object.assign(direction, { prepared: true })],
])('counts %s as recorded work', (name, record) => {
  const cable = createCable(site, store.changeBy(findDemoRecord(store.records.users, 'login', 'crew1')), {
    a: { kind: 'Muffe', id: muffe.id },
    b: { kind: 'Kvz', id: kvz.id },
    lineIdentifier: name,
    construction: null,
  });
  expect(hasCompletedWork(site, cable)).toBe(false);
  record(cable, found(muffe.works.find(({ cableId }) => cableId === cable.id)));
  expect(hasCompletedWork(site, cable)).toBe(true);
});
