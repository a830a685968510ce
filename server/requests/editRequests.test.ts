import { afterEach, beforeEach, expect, it } from 'vitest';
import { ObjectEditInfo } from '../../src/core/contracts/editing.ts';
import type { EntityKind } from '../../src/core/contracts/enumerations.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import type { ProjectRecord } from '../records/project.ts';
import { type DemoSite, type Send, startDemoSite } from '../startDemoSite.ts';

let site: DemoSite;
let office: Send;
let crew: Send;
beforeEach(async () => {
  site = await startDemoSite();
  office = await site.signIn('office');
  crew = await site.signIn('crew1');
});
afterEach(() => site.server.close());

const findObject: Partial<Record<EntityKind, (project: ProjectRecord) => { readonly id: string }>> = {
  Project: (project) => project,
  Kvz: ({ kvz }) => findDemoRecord(kvz, 'number', 'KVz 1'),
  Schacht: ({ schachts }) => findDemoRecord(schachts, 'number', 'S1'),
  Muffe: ({ muffen }) => findDemoRecord(muffen, 'designation', 'M1'),
  Pop: ({ pops }) => findDemoRecord(pops, 'designation', 'PoP Aue'),
  Evs: ({ evs }) => findDemoRecord(evs, 'number', 1),
  CableConnection: ({ cables }) => findDemoRecord(cables, 'cableDesignation', 'HK 1 Bahnhofstraße'),
  CableEnd: ({ cables }) => findDemoRecord(cables, 'cableDesignation', 'HK 1 Bahnhofstraße').ends[0],
  MicroductBundle: ({ bundles }) => findDemoRecord(bundles, 'designation', 'MRV 14 Aue'),
  Microduct: ({ bundles }) => found(findDemoRecord(bundles, 'designation', 'MRV 14 Aue').ducts[13]),
  CableTube: ({ tubes }) => findDemoRecord(tubes, 'number', 3),
  SplicePlan: ({ plans }) => findDemoRecord(plans, 'status', 'DRAFT'),
  SpliceAssignment: ({ plans }) => found(findDemoRecord(plans, 'status', 'DRAFT').assignments[0]),
};

function pathOf(kind: EntityKind): string {
  return `/edit/${kind}/${found(findObject[kind])(site.project).id}`;
}

it.each<[kind: EntityKind, changes: object, wrong?: object]>([
  ['Project', { locality: '', description: 'Zweiter Abschnitt' }, { name: '' }],
  ['Kvz', { address: 'Lindenallee 4', latitude: 52.1, longitude: 13.2 }, { latitude: null }],
  ['Schacht', { number: 'S1a', note: null }, { number: 7 }],
  ['Muffe', { designation: 'M1a' }, { designation: 'x'.repeat(101) }],
  ['Pop', { address: null }, { note: 4 }],
  ['Evs', { note: 'Unten links' }, { number: 9 }],
  ['CableConnection', { cableDesignation: 'HK 1a' }, { rezizCount: 12 }],
  ['CableEnd', { marker: 12.5, physicalLabelInstalled: true }, { marker: -1 }],
  ['MicroductBundle', { note: 'Im Gehweg' }, { designation: '' }],
  ['Microduct', { note: 'Verdreht' }, { identifier: 'x' }],
  ['CableTube', { designation: 'Reserve Nord' }, { number: 3 }],
  ['SplicePlan', { note: 'Mit der Gemeinde abgestimmt' }, { status: 'APPROVED' }],
])('corrects a %s, and tells its history once', async (kind, changes, wrong = {}) => {
  const path = pathOf(kind);
  const read = ObjectEditInfo.parse((await office('GET', path)).body);
  const edit = { version: read.row.version, changes, sourceCorrection: true, reason: 'Vor Ort gesehen' };
  expect(await office('PATCH', path, { ...edit, changes: wrong })).toMatchObject({ status: 400 });
  expect(await crew('PATCH', path, edit)).toMatchObject({ status: 403 });
  const entries = site.project.activity.length;
  expect(await office('PATCH', path, edit)).toMatchObject({ status: 200 });
  expect(site.project.activity).toHaveLength(entries + 1);
  expect(await office('PATCH', path, edit)).toMatchObject({ body: { code: 'STALE_WRITE' } });

  const { row, manual, history, canEdit } = ObjectEditInfo.parse((await crew('GET', path)).body);
  expect(row).toMatchObject(changes);
  expect(canEdit).toBe(false);
  const before = Object.fromEntries(Object.keys(changes).map((field) => [field, read.row[field]]));
  expect(before).toMatchObject(manual?.original ?? {});
  expect(history[0]).toMatchObject({
    action: 'MANUAL_METADATA_UPDATED',
    changes: { reason: 'Vor Ort gesehen', before: manual?.original },
  });
});
