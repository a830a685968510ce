/*
 * Tests how the entries of a document's draft are imported into a project's network, from opening
 * an application through selecting, confirming and previewing its items to applying it. Each test
 * gets a new demo site, so the objects of one import do not affect the next test. prepare writes a
 * draft directly into the store and opens an application for it, and open can start another one
 * for the same draft. Changes and previews first read the current version, whereas apply sends the
 * version and token of the preview it is given, so a test can apply an outdated preview on
 * purpose.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import type { FieldValues } from '../../src/core/contracts/editing.ts';
import {
  type ApplicationKind,
  ApplicationPreview,
  ImportApplication,
  PastApplicationPage,
} from '../../src/core/contracts/importApplication.ts';
import { createEntry } from '../changes/createEntry.ts';
import { addTestDraft, type TestDraft, type TypedEntry } from '../document-imports/addTestDraft.ts';
import { found } from '../Refusal.ts';
import { type DemoSite, type Send, startDemoSite } from '../startDemoSite.ts';

let site: DemoSite;
let office: Send;
beforeEach(async () => {
  site = await startDemoSite('Erlengrund');
  office = await site.signIn('office');
});
afterEach(() => site.server.close());

const reason = 'Geprüft';

/** Prepares the import of a document with these entries, with functions for the requests that the screen sends. */
async function prepare(entries?: readonly TypedEntry[]) {
  const { records } = site.server.store;
  const user = found([...records.users.values()].find(({ login }) => login === 'office'));
  // Without entries, addTestDraft uses its own, from which the 11 items that several tests count
  // are made.
  const draft = addTestDraft(site.project, site.server.store.changeBy(user), entries);
  return { draft, user, ...(await open(draft)) };
}

/**
 * Opens an application for the draft's analysis and returns functions bound to its path, so two
 * applications of one draft can be used side by side.
 */
async function open({ document, analysis }: TestDraft) {
  const started = await office('POST', `/documents/${document.id}/import-applications`, {
    jobId: analysis.id,
  });
  const path = `/import-applications/${started.body.id}`;
  const read = async (query = '') => ImportApplication.parse((await office('GET', path + query)).body);
  const change = async (ids: readonly string[], input: object) => {
    // Reads the version before each patch, so tests can make several changes in a row without
    // keeping track of it. The input is spread last and may replace the default reason.
    const { version } = (await read()).application;
    return await office('PATCH', `${path}/items`, { version, ids, reason, ...input });
  };
  const confirmAll = async () => {
    const { items } = await read();
    return await change(
      items.map(({ id }) => id),
      { confirmed: true, selected: true },
    );
  };
  const preview = async () => {
    const { version } = (await read()).application;
    return ApplicationPreview.parse((await office('POST', `${path}/preview`, { version })).body);
  };
  const apply = ({ version, token }: ApplicationPreview) =>
    office('POST', `${path}/apply`, { version, token, acknowledge: true });
  // A name matches if any field of the item has exactly this value, so "VK 9" finds a cable by its
  // designation. Without a name, the first item of the kind is taken.
  const itemOf = async (kind: ApplicationKind, name?: string) =>
    found(
      (await read()).items.find(
        ({ objectType, fields }) =>
          objectType === kind && (name === undefined || Object.values(fields).includes(name)),
      ),
    );
  return { path, started, read, change, confirmAll, preview, apply, itemOf };
}

it('creates the network that a document describes once, and links its objects to their regions', async () => {
  const { project } = site;
  const { draft, path, read, confirmAll, preview, apply } = await prepare();
  const before = await read();
  expect(before).toMatchObject({ total: 11, selectedCount: 0, stale: false });
  expect(before.safeKeys).toHaveLength(5);
  expect((await confirmAll()).status).toBe(200);

  const seen = await preview();
  expect(seen).toMatchObject({ selectedCount: 11, blocked: 0, skipped: 0 });
  // Checked between preview and apply, because a preview must not create anything in the project.
  expect([project.pops.size, project.cables.size]).toEqual([0, 0]);
  expect((await apply(seen)).body).toEqual({ application: { status: 'APPLIED' } });
  // Sending the same request again is refused, so a repeated click cannot create the network
  // twice.
  expect((await apply(seen)).body.code).toBe('IMPORT_APPLICATION_IMMUTABLE');

  const { application, blocked } = await read();
  // The keys combine the outcome with the type of object. These counts add up to seven objects,
  // while the application has 11 items; further keys would not fail the match.
  expect(application).toMatchObject({
    status: 'APPLIED',
    result: {
      counts: {
        ...{ 'created:Pop': 1, 'created:Evs': 1, 'created:Schacht': 1, 'created:Muffe': 1 },
        ...{ 'created:Kvz': 1, 'created:CableConnection': 2 },
      },
    },
  });
  // The objects that the import has created are not conflicts.
  expect(blocked).toBe(0);
  const [muffe] = project.muffen.values();
  expect([...project.schachts.keys()]).toEqual([muffe?.schachtId]);
  expect(muffe?.works).toHaveLength(2);
  expect([...project.cables.values()].map(({ tubeIds }) => tubeIds.length)).toEqual([8, 8]);
  expect([...project.evs.values()][0]?.cassettes).toHaveLength(3);
  expect(project.plans.size).toBe(0);
  // Takes the first region of each entry and looks up the object that it now points to. The first
  // seven entries are in the order Pop, Evs, Schacht, Muffe, Kvz and two cables, which is why the
  // keys below are joined in that order.
  const origins = draft.entries.map(({ regionIds: [id = ''] }) => project.regions.get(id)?.origin?.objectId);
  expect(origins.slice(0, 7)).toEqual([
    ...[...project.pops.keys(), ...project.evs.keys(), ...project.schachts.keys()],
    ...[...project.muffen.keys(), ...project.kvz.keys(), ...project.cables.keys()],
  ]);
  expect((await office('GET', path)).body.items[0]).toMatchObject({ objectType: 'Pop' });
  expect(project.activity.at(-1)).toMatchObject({
    ...{ action: 'IMPORT_APPLICATION_APPLIED', changes: { count: 11 } },
    source: { documentId: draft.document.id },
  });
});

it('creates no duplicates when a draft is imported again', async () => {
  const first = await prepare();
  await first.confirmAll();
  await first.apply(await first.preview());
  const second = await open(first.draft);
  await second.confirmAll();
  const seen = await second.preview();
  expect(seen).toMatchObject({ blocked: 0 });
  await second.apply(seen);
  // The second import finds the objects of the first one and links its two cables to them, so the
  // project still has one Pop and two cables.
  expect((await second.read()).application.result?.counts).toMatchObject({ 'linked:CableConnection': 2 });
  expect([site.project.pops.size, site.project.cables.size]).toEqual([1, 2]);
});

it('uses the KVz’s cable as the source of a splice, whichever cable the entry names first', async () => {
  const { read, itemOf } = await prepare();
  const cabinetCable = await itemOf('CableConnection', 'VK 9');
  const splices = (await read('?objectType=SpliceAssignment&section=CONNECTIONS')).items;
  // The source key is the id of the cable's item in the application, since no cable exists in the
  // project yet. The first splice joins tube 3 of the KVz's cable to tube 1 of the other one.
  expect(splices.map(({ fields }) => fields)).toMatchObject([
    { sourceCableKey: cabinetCable.id, sourceTube: 3, targetTube: 1 },
    { sourceCableKey: cabinetCable.id, sourceTube: 4, targetTube: 2 },
    { evsNumber: 70, sourceTube: 1 },
  ]);
  // Nothing has been selected or confirmed, so each splice lacks its dependencies. The second
  // reason depends on the source: a pair of tubes needs a review, an EVS needs a position.
  expect(splices.map(({ reasons }) => reasons)).toEqual([
    ['IMPORT_DEPENDENCY_REQUIRED', 'IMPORT_PAIR_REVIEW_REQUIRED'],
    ['IMPORT_DEPENDENCY_REQUIRED', 'IMPORT_PAIR_REVIEW_REQUIRED'],
    ['IMPORT_DEPENDENCY_REQUIRED', 'IMPORT_EVS_POSITION_REQUIRED'],
  ]);
});

it('refuses an import that has changed since its preview, and records the attempt', async () => {
  const { draft, read, change, confirmAll, preview, apply } = await prepare();
  await confirmAll();
  const seen = await preview();
  const [first] = (await read()).items;
  // Deselecting one item is enough to outdate the preview, whose version and token are still used
  // for the next request.
  await change([found(first).id], { selected: false });
  expect((await apply(seen)).body.code).toBe('IMPORT_PREVIEW_STALE');
  // With the current version but the old token, the attempt is refused for another reason, and
  // still no Schacht is created.
  const { version } = (await read()).application;
  expect((await apply({ ...seen, version })).body.code).toBe('IMPORT_BLOCKED');
  expect(site.project.schachts.size).toBe(0);
  const { items } = PastApplicationPage.parse(
    (await office('GET', `/documents/${draft.document.id}/import-applications`)).body,
  );
  // Refused attempts stay on record with the application, in the order in which they were made.
  expect(items[0]?.errors.map(({ code }) => code)).toEqual(['IMPORT_PREVIEW_STALE', 'IMPORT_BLOCKED']);
});

it('marks an import as stale when its draft changes, and ignores rejected entries', async () => {
  const { draft, user, path, read } = await prepare();
  const input = { objectType: 'Pop', fields: {}, proposedAction: 'CREATE', existingObjectId: null } as const;
  const change = site.server.store.changeBy(user);
  // Adds a twelfth entry to the draft after the application was opened. The application keeps its
  // 11 items and becomes stale instead of taking in the new entry.
  const added = createEntry(site.project, draft.document, change, { ...input, regionIds: [] });
  expect(await read()).toMatchObject({ stale: true, total: 11 });
  expect((await office('POST', `${path}/preview`, { version: 0 })).body.code).toBe('IMPORT_SOURCE_STALE');
  // Set directly on the stored entry. A new application of the draft then has 11 items again, so
  // the rejected entry is left out.
  added.status = 'REJECTED';
  expect((await (await open(draft)).read()).total).toBe(11);
});

describe('blocks an item with', () => {
  const schacht: TypedEntry = ['Schacht', { number: 'S1', address: 'Weg 1' }];
  const muffe: TypedEntry = ['Muffe', { designation: 'M1', schachtNumber: 'S1' }];
  const kvz: TypedEntry = ['Kvz', { number: '1', address: 'Weg 2' }];
  // By default, the cable runs from M1 to KVz 1 and has 24 / 12 = 2 tubes. The fields passed in
  // replace these values.
  const cable = (fields: FieldValues = {}): TypedEntry => [
    'CableConnection',
    { cableDesignation: 'VK', lineIdentifier: 'M1 – KVz 1', rezizCount: 24, fibersPerTube: 12, ...fields },
  ];
  const reserve = (tubeNumber: number, ownerDesignation = 'M1'): TypedEntry => [
    'SpliceAssignment',
    { cableDesignation: 'VK', tubeNumber, ownerDesignation, allocationKind: 'RESERVE' },
  ];
  const place = [schacht, muffe, kvz];

  // Each case breaks one rule. The Muffe alone lacks its Schacht, 25 cannot be divided into tubes
  // of 12, and "S1" and "S 1" count as the same number. KVz 2 is not among the entries, tube 3
  // does not exist in a cable with two tubes, tube 2 is reserved twice, and M2 is not an end of
  // the cable.
  it.each<[code: string, entries: readonly TypedEntry[]]>([
    ['IMPORT_FIELDS_REQUIRED', [['Kvz', { number: '1' }]]],
    ['IMPORT_FIELDS_REQUIRED', [muffe]],
    ['IMPORT_FIELDS_REQUIRED', [...place, cable({ rezizCount: 25 })]],
    ['IMPORT_DUPLICATE_SELECTION', [schacht, ['Schacht', { number: 'S 1', address: 'Weg 3' }]]],
    ['IMPORT_SUPPORTED_ENDS_REQUIRED', [...place, cable({ lineIdentifier: 'M1 – KVz 2' })]],
    ['IMPORT_TUBE_CAPACITY', [...place, cable(), reserve(3)]],
    ['IMPORT_ALLOCATION_CONFLICT', [...place, cable(), reserve(2), reserve(2)]],
    [
      'IMPORT_WRONG_PHYSICAL_END',
      [...place, ['Muffe', { designation: 'M2', schachtNumber: 'S1' }], cable(), reserve(2, 'M2')],
    ],
  ])('%s', async (code, entries) => {
    const { read, change, preview } = await prepare(entries);
    const ids = (await read()).items.map(({ id }) => id);
    // The items are selected but not confirmed, so they may have other reasons as well. The check
    // therefore only looks for the expected code among them.
    await change(ids, { selected: true });
    const blocked = (await read('?status=BLOCKED')).items;
    expect(blocked.flatMap(({ reasons }) => reasons)).toContain(code);
    expect((await preview()).blocked).toBeGreaterThan(0);
  });

  it('a name that already exists in the project, unless the reviewer links that object', async () => {
    const first = await prepare(place);
    await first.confirmAll();
    await first.apply(await first.preview());
    const { itemOf, change, preview } = await prepare([['Kvz', { number: 'KVz 1', address: 'Weg 9' }]]);
    const item = await itemOf('Kvz');
    const [existing] = site.project.kvz.keys();
    // The first import created the KVz with the number "1", and "KVz 1" is matched with it, so
    // linking is proposed from the start.
    expect(item).toMatchObject({ action: 'LINK_EXISTING', targetId: existing, canUpdateDraft: true });
    const confirmed = { confirmed: true, selected: true };
    const unlinked = { ...confirmed, action: 'LINK_EXISTING', targetId: null };
    // Linking without a target is refused at once, whereas creating a duplicate is accepted as a
    // choice and blocked only in the preview.
    expect((await change([item.id], unlinked)).body.code).toBe('IMPORT_TARGET_REQUIRED');
    expect((await change([item.id], { ...confirmed, action: 'CREATE' })).status).toBe(200);
    expect((await preview()).items[0]?.reasons).toEqual(['IMPORT_TARGET_REQUIRED']);
    // Updating the existing object lets the preview show both addresses, so the reviewer sees what
    // would be replaced.
    await change([item.id], { ...confirmed, action: 'UPDATE_DRAFT', targetId: existing });
    expect((await preview()).items[0]?.differences).toMatchObject({
      address: { existing: 'Weg 2', proposed: 'Weg 9' },
    });
  });
});
