/*
 * Runs engineering actions over HTTP against a started server and checks what they do to imported
 * workbooks. A test puts its own draft straight into the server's store with `addDraft`, sends
 * actions with `send` or previews them with `check`, and then reads the same draft object to see
 * what was stored. The server is shared, so tests must not rely on the number of imports in it.
 * Most inputs start from `soundConcept`, with single faults put in where a test needs something to
 * correct.
 */
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { z } from 'zod';
import type { ActionOf } from '../../src/core/contracts/engineeringActions.ts';
import {
  ActionImpact,
  EngineeringAnswer,
  EngineeringReview,
} from '../../src/core/contracts/engineeringReview.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { addImport, changeImport } from '../project-imports/changeImport.ts';
import { hashModel } from '../project-imports/describeSession.ts';
import { type FullImport, isFullImport, modelOf } from '../project-imports/modelOf.ts';
import { type Concept, changeCell, toWorkbook } from '../project-imports/samples/Concept.ts';
import { soundConcept } from '../project-imports/samples/soundConcept.ts';
import type { AnyColumn, SheetName } from '../records/sheets.ts';
import { type StartedServer, startServer } from '../startServer.ts';
import { TestClient } from '../TestClient.ts';

let server: StartedServer;
let office: TestClient;
beforeAll(async () => {
  server = await startServer({ forTests: true });
  office = await TestClient.signedIn(server.address, 'office');
});
afterAll(() => server.close());

/**
 * Creates the import in the store without a request, on behalf of the demo user that `office` is
 * also signed in as. The returned object is the stored record, so its version and changes move on
 * with later requests.
 */
function addDraft(concept: Concept): FullImport {
  const { store } = server;
  const user = findDemoRecord(store.records.users, 'login', 'office');
  const draft = addImport(store.records, user.companyId, store.changeBy(user), toWorkbook(concept));
  // Narrows the type for the callers, and stops the test at once if a workbook gave another kind
  // of import.
  if (!isFullImport(draft)) throw new Error('A workbook is a full import.');
  return draft;
}

/**
 * Takes the version and the model hash from the draft at the time of the call, so that several
 * actions can follow each other without becoming stale. `members` is spread last and can therefore
 * replace any of these values, such as `dryRun` in `check` or `expectedVersion` in the test for a
 * stale state.
 */
function send(draft: FullImport, action: object, members: object = {}) {
  return office.send('POST', `/project-imports/${draft.id}/engineering-review/action`, {
    expectedVersion: draft.version,
    expectedModelHash: hashModel(modelOf(draft, 'de')),
    dryRun: false,
    action,
    ...members,
  });
}

async function check(draft: FullImport, action: object) {
  // The literal `true` makes parsing fail if the server answers with a refusal or has really run
  // the action.
  const Checked = z.object({ dryRun: z.literal(true), impact: ActionImpact });
  return Checked.parse((await send(draft, action, { dryRun: true })).body).impact;
}

/**
 * An object id is the sheet name and the row in the workbook: `KVz-3` is row 3 of the KVz sheet,
 * whose address is cell C3. Row 1 isn't data, so this row has the index 1 in the model.
 */
const address: ActionOf<'UPDATE_OBJECT_METADATA'> = {
  kind: 'UPDATE_OBJECT_METADATA',
  confirmOverwrite: false,
  objectKind: 'KVZ',
  objectId: 'KVz-3',
  number: 'KVz 202',
  address: 'Bahnhofstraße 14b, 12345',
  city: 'Neustadt',
  type: 'Gr. 2',
  note: '',
};

it('previews the changes of an action, and applies them only on request', async () => {
  const draft = addDraft(soundConcept);
  // The message lists only what differs, each with its former value after „bisher“. The number
  // stays KVz 202, so it isn't mentioned as a change.
  const told = [
    'KVz 202: Adresse Bahnhofstraße 14b, 12345 (bisher Bahnhofstraße 14), Ort Neustadt (bisher Musterstadt), Typ Gr. 2 (bisher Gr. 1)',
  ];
  expect(await check(draft, address)).toMatchObject({ valid: true, affectedCables: 0, details: told });
  // The preview ran on the server with the same draft, so an unchanged version and an empty list
  // of changes show that it stored nothing.
  expect(draft).toMatchObject({ version: 1, changes: [] });

  const { body } = await send(draft, address);
  expect(EngineeringAnswer.parse(body)).toMatchObject({ dryRun: false, session: { version: 2, errors: [] } });
  // The action has street and city as separate fields, while the model joins them: `Bahnhofstraße
  // 14b, 12345` and `Neustadt` become one address.
  expect(modelOf(draft, 'de').kvzs[1]).toMatchObject({
    number: 'KVz 202',
    address: 'Bahnhofstraße 14b, 12345 Neustadt',
    metadata: { housingType: 'Gr. 2' },
  });
  expect(draft.changes).toMatchObject([{ panel: 'ENGINEERING', objectLabel: 'KVz 202' }]);
});

/**
 * The actions below start unconfirmed, as a preview would send them. Tests that want to store an
 * action over confirmed data spread `confirmOverwrite: true` over it.
 */
const confirmOverwrite = false;
/** The values that the editor shows for a cable. */
const vk201 = {
  ...{ kind: 'UPDATE_CABLE_TOPOLOGY', confirmOverwrite, confirmConnection: true, cableId: 'Cables-5' },
  ...{ fromType: 'Muffe', fromId: 'Muffe-2', toType: 'KVz', toId: 'KVz-2', connectionType: 'BRANCH' },
  ...{ microductCount: 12, microductDiameterMm: 7, microductColor: 'gelb' },
  ...{ cableColor: 'schwarz', designLengthMeters: 95, note: '' },
};
/**
 * Describes the POP just as `soundConcept` has it, with both cables that begin there. On the sound
 * workbook it therefore changes nothing and is refused; it is of use only where the row or a link
 * is faulty.
 */
const pop = {
  ...{ kind: 'DEFINE_POP', confirmOverwrite, linkCableIds: ['Cables-2', 'Cables-6'] },
  ...{ popNumber: 'PoP-01', physicalType: 'POP', address: 'Bahnhofstraße 1', city: 'Musterstadt', note: '' },
};

/**
 * Incomplete on purpose: the cases add the `mode` and, for a higher fibre count, `newRezizCount`.
 */
const capacity = { kind: 'FIX_CABLE_CAPACITY_OR_RENUMBER', confirmOverwrite, cableId: 'Cables-6' };

/**
 * Puts the mistakes in one after another, each into the result of the one before. A mistake is a
 * sheet, a workbook row, a column name and the new value: `['Connections', 5, 'ToId', '']` empties
 * cell E5.
 */
const change = (...mistakes: [SheetName, number, AnyColumn, string | number][]) =>
  mistakes.reduce<Concept>((concept, mistake) => changeCell(concept, ...mistake), soundConcept);
/**
 * Replaces the whole sheet, for faults that `change` can't make because a row is missing or
 * surplus. The sound sheet fills rows 2 to 7: without K-4 a new row goes to 7, and an additional
 * one stands in row 8.
 */
const withConnections = (Connections: Concept['Connections']) => ({ ...soundConcept, Connections });

/** Each case has a workbook with a fault, the action that corrects it, and the cells that the action sets. */
const cases: Readonly<Record<string, [concept: Concept, action: object, cells: string[]]>> = {
  'a missing end': [change(['Connections', 5, 'ToId', '']), vk201, ['Connections!E5 KVz-1']],
  'a misspelt KVz id of a cable and its splices': [
    change(
      ['Connections', 5, 'ToId', 'KVz-9'],
      ['SpliceMap', 2, 'TargetKvzId', 'KVz-9'],
      ['SpliceMap', 3, 'TargetKvzId', 'KVz-9'],
    ),
    vk201,
    ['Connections!E5 KVz-1', 'SpliceMap!G2 KVz-1', 'SpliceMap!G3 KVz-1'],
  ],
  'a missing connection': [
    withConnections(soundConcept.Connections.filter(([cable]) => cable !== 'K-4')),
    vk201,
    ['Connections 7: K-4 Muffe M-1 KVz KVz-1 BRANCH CONFIRMED'],
  ],
  'a second connection': [
    withConnections([...soundConcept.Connections, ['K-4', 'Muffe', 'M-2', 'KVz']]),
    vk201,
    ['A', 'B', 'C', 'D'].map((column) => `Connections!${column}8 `),
  ],
  'a connection in the wrong direction': [
    change(
      ['Connections', 5, 'FromType', 'KVz'],
      ['Connections', 5, 'FromId', 'KVz-1'],
      ['Connections', 5, 'ToType', 'Muffe'],
      ['Connections', 5, 'ToId', 'M-1'],
    ),
    vk201,
    ['Connections!B5 Muffe', 'Connections!C5 M-1', 'Connections!D5 KVz', 'Connections!E5 KVz-1'],
  ],
  'an unconfirmed route': [
    change(['Connections', 5, 'ReviewStatus', 'REVIEW_REQUIRED']),
    vk201,
    ['Connections!H5 CONFIRMED'],
  ],
  'an unknown colour': [change(['Cables', 5, 'MicroductColor', 'neongelb']), vk201, ['Cables!I5 gelb']],
  'an unreadable length': [
    change(['Cables', 5, 'DesignLengthMeters', 'ca. 95']),
    { ...vk201, designLengthMeters: '95,5' },
    ['Cables!J5 95,5'],
  ],
  'an ambiguous length': [
    change(['Cables', 5, 'DesignLengthMeters', '412,375']),
    { ...vk201, designLengthMeters: '412,375' },
    ['Cables!J5 412,3750'],
  ],
  'a KVz without a row': [
    { ...change(['Connections', 7, 'ToId', '']), KVz: soundConcept.KVz.slice(0, 2) },
    {
      ...{ ...vk201, cableId: 'Cables-7', microductColor: 'weiß', designLengthMeters: 120 },
      ...{ fromType: 'KVz', fromId: 'KVz-2', toId: 'NEW', connectionType: 'LOOP' },
      createEndpoint: { side: 'TO', kind: 'KVz', number: 'KVz 9', address: 'Am Hof 3', city: 'Neustadt' },
    },
    ['Connections!E7 KVz-3', 'KVz 4: KVz-3 KVz 9 Am Hof 3 Neustadt 1'],
  ],
  'a cable with too few fibres': [
    change(['Cables', 6, 'RezizCount', 12]),
    { ...capacity, mode: 'INCREASE_REZIZ_COUNT', newRezizCount: 24 },
    ['Cables!C6 24'],
  ],
  'tubes whose numbers continue those of another cable': [
    change(['EVSSpliceMap', 10, 'HkBd', 7], ['EVSSpliceMap', 11, 'HkBd', 8]),
    { ...capacity, mode: 'RENUMBER_TUBES' },
    ['EVSSpliceMap!G10 1', 'EVSSpliceMap!G11 2'],
  ],
  'a POP without a row': [
    { ...soundConcept, PoP: [] },
    pop,
    ['PoP 2: P-1 PoP-01 POP Bahnhofstraße 1 Musterstadt CONFIRMED'],
  ],
  'a cable with an unknown POP': [change(['Connections', 2, 'FromId', 'P-9']), pop, ['Connections!C2 P-1']],
  'an unconfirmed POP': [
    change(['PoP', 2, 'ReviewStatus', 'REVIEW_REQUIRED'], ['PoP', 2, 'Address', '']),
    pop,
    ['PoP!D2 Bahnhofstraße 1', 'PoP!G2 CONFIRMED'],
  ],
  'a POP without a row, when its details are edited': [
    { ...soundConcept, PoP: [] },
    { ...address, objectKind: 'POP', objectId: 'pop-auto', number: 'PoP-02', type: 'MFG' },
    ['PoP 2: P-1 PoP-02 MFG Bahnhofstraße 14b, 12345 Neustadt CONFIRMED'],
  ],
  'a POP without a row, when it is created as the end of a cable': [
    { ...soundConcept, PoP: [] },
    {
      ...{ ...vk201, cableId: 'Cables-2', microductColor: 'rot', microductCount: 7, microductDiameterMm: 14 },
      ...{ designLengthMeters: 420, fromType: 'PoP', fromId: 'NEW', toType: 'Muffe', toId: 'Muffe-2' },
      ...{ connectionType: 'TRUNK' },
      createEndpoint: { side: 'FROM', kind: 'PoP', number: 'PoP-02', address: 'Am Hof 3', city: 'Neustadt' },
    },
    ['PoP 2: P-1 PoP-02 POP Am Hof 3 Neustadt CONFIRMED'],
  ],
  'a KVz without an address': [
    change(['KVz', 3, 'Address', '']),
    { ...address, address: 'Bahnhofstraße 14', city: 'Musterstadt', type: 'Gr. 1' },
    ['KVz!C3 Bahnhofstraße 14'],
  ],
};

/**
 * Gives the codes of the issues that count as errors; `flatMap` drops the others through the empty
 * array. Warnings may therefore remain in a draft that these tests regard as corrected.
 */
function findErrors(draft: FullImport): string[] {
  return modelOf(draft, 'de').issues.flatMap(({ severity, code }) => (severity === 'ERROR' ? code : []));
}

/**
 * Turns the stored workbook edits into short strings, in the order in which they were made, and
 * within an edit the cells before the added rows. A changed cell reads `Cables!I5 gelb`, an added
 * row `PoP 2: P-1 PoP-01 …`. An emptied cell ends with a space, as in `Connections!A8 `, because
 * its value is empty.
 */
function listEdits({ changes }: FullImport): string[] {
  const edits = changes.flatMap((made) => (made.kind === 'WORKBOOK' ? made.edits : []));
  return edits.flatMap(({ cells, addedRows }) => [
    ...cells.map(({ sheet, column, row, value }) => `${sheet}!${column}${row} ${value}`),
    ...addedRows.map((added) => `${added.sheet} ${added.row}: ${Object.values(added.cells).join(' ')}`),
  ]);
}

describe('corrects only', () => {
  // The name of a case completes the sentence of the `describe` block, so the keys of `cases` are
  // written as objects of „corrects only“.
  it.each(Object.entries(cases))('%s', async (_, [concept, action, cells]) => {
    const draft = addDraft(concept);
    // Makes sure that the fault is really noticed. Without this a case could pass although its
    // workbook was sound from the start.
    expect(findErrors(draft)).not.toEqual([]);
    // The actions are still unconfirmed here: a preview has to be valid without
    // `confirmOverwrite`, or the user couldn't see what there is to confirm.
    expect(await check(draft, action)).toMatchObject({ valid: true, validationErrors: [] });
    expect(draft.changes).toEqual([]);

    // Confirmed from the start, so that a case which touches confirmed data isn't refused for that
    // reason.
    expect((await send(draft, { ...action, confirmOverwrite: true })).status).toBe(200);
    expect(findErrors(draft)).toEqual([]);
    // The comparison is exact, so a correction that also wrote an unaffected cell would fail. It
    // covers the written form too: the ambiguous length `412,375` is expected as `412,3750`, while
    // `95,5` stays as typed.
    expect(listEdits(draft)).toEqual(cells);
  });
});

it('asks for the missing end of a cable if the user has changed nothing', async () => {
  const draft = addDraft(change(['Connections', 5, 'ToId', '']));
  // The input equals the faulty draft, which could also be answered with „steht schon so im
  // Entwurf“. The missing end matters more to the user, so the message has to ask for it.
  expect(await check(draft, { ...vk201, toId: '' })).toMatchObject({
    valid: false,
    validationErrors: ['Bitte wählen Sie, wo VK 201 endet.'],
  });
});

it('changes the colour of a cable whose end is unknown, and keeps its route', async () => {
  const draft = addDraft(change(['Connections', 5, 'ToId', 'KVz-9']));
  // The draft names an end that doesn't exist, so the editor has no end to send and `toId` is
  // empty. The type and connection that come with it must then not be written; only the colour in
  // E5 differs from the draft.
  const action = { ...vk201, toType: 'Muffe', toId: '', connectionType: 'TRANSIT', cableColor: 'rot' };
  expect((await send(draft, action)).status).toBe(200);
  expect(listEdits(draft)).toEqual(['Cables!E5 rot']);
});

// All these actions run on the sound workbook, so the refusal comes from the action itself.
// `vk201` and `pop` appear unchanged, because the workbook already has their values. In the first
// row KVz-2 would get the number KVz 202, which KVz-3 already has. A pattern with `^` also checks
// that the message begins with the object and the field.
it.each<[why: RegExp, action: object]>([
  [/^KVz 202, Nummer: „KVz 202“ steht weiter oben/, { ...address, objectId: 'KVz-2' }],
  [/^KVz 202, Adresse: Die Adresse fehlt/, { ...address, address: '' }],
  [/gibt es in diesem Import nicht mehr/, { ...address, objectId: 'KVz-9' }],
  [/So kann kein Kabel verlaufen/, { ...vk201, fromType: 'KVz', fromId: 'KVz-2' }],
  [/Ring/, { ...vk201, fromType: 'KVz', fromId: 'KVz-4', connectionType: 'LOOP' }],
  [/wo VK 201 endet/, { ...vk201, toId: '' }],
  [/steht schon so im Entwurf/, vk201],
  [/steht schon so im Entwurf/, pop],
  [/auch die Straße/, { ...address, address: '12345' }],
  [/neuen Objekt eine Nummer/, { ...vk201, toId: 'NEW' }],
  [/^VK 201, Länge in m: „ca. 95“ ist keine gültige Zahl/, { ...vk201, designLengthMeters: 'ca. 95' }],
  [/^VK 201, Anzahl der Mikrorohre: „2.5“ ist keine gültige Zahl/, { ...vk201, microductCount: 2.5 }],
  [/hat schon 24 Fasern/, { ...capacity, mode: 'INCREASE_REZIZ_COUNT', newRezizCount: 12 }],
])('refuses an action with the message %s', async (why, action) => {
  const draft = addDraft(soundConcept);
  const { valid, validationErrors } = await check(draft, action);
  expect(valid).toBe(false);
  expect(validationErrors.join()).toMatch(why);
  // Confirming the overwrite lifts only the protection of confirmed data and not these rules. The
  // refusal must carry the same messages as the preview, joined by a dot.
  expect(await send(draft, { ...action, confirmOverwrite: true })).toMatchObject({
    status: 422,
    body: { code: 'PHYSICAL_VALIDATION_REJECTED', message: validationErrors.join(' · ') },
  });
  // A refused action must leave nothing behind, not even a part of its edits.
  expect(draft.changes).toEqual([]);
});

it('moves a cable away from its confirmed splices only if the user confirms it', async () => {
  const draft = addDraft(soundConcept);
  // Muffe-3 is M2 in S-102, while the confirmed splices of VK 201 are in M1 in S-101. The move is
  // possible, but contradicts them.
  const moved = { ...vk201, fromId: 'Muffe-3' };
  const impact = await check(draft, moved);
  expect(impact).toMatchObject({ valid: true, touchesConfirmedAssignments: true, affectedCables: 1 });
  // The first line tells the change, the second what the user still has to settle after it. The
  // preview is valid in spite of the second line.
  expect(impact.details).toEqual([
    'VK 201: S-102 · M2 → KVz 201 (bisher S-101 · M1 → KVz 201)',
    'Danach noch zu klären: VK 201 beginnt und endet nicht an S-101 · M1.',
  ]);
  expect((await send(draft, moved)).body.message).toMatch(/schon bestätigt/);
  // This action is unconfirmed as well and would be refused for that, so the code shows that the
  // version is checked first.
  expect((await send(draft, moved, { expectedVersion: 0 })).body.code).toBe('REVIEW_REVISION_STALE');
  expect(draft.changes).toEqual([]);
  // The earlier refusals didn't change the version, so the same action can be sent again with only
  // the confirmation added.
  expect((await send(draft, { ...moved, confirmOverwrite: true })).status).toBe(200);
});

it('confirms all rows of a review group, and defers another group, which still blocks the import', async () => {
  // Gives three review groups: two splice rows that belong together, a KVz whose header states 3
  // bundles although there are 2, and a KVz without an address.
  const draft = addDraft(
    change(
      ['SpliceMap', 4, 'ReviewStatus', 'REVIEW_REQUIRED'],
      ['SpliceMap', 5, 'ReviewStatus', 'REVIEW_REQUIRED'],
      ['KVz', 2, 'HeaderBundles', 3],
      ['KVz', 3, 'Address', ''],
    ),
  );
  const path = `/project-imports/${draft.id}/engineering-review`;
  // Reads the review anew on each call, since groups disappear once they are settled. It returns
  // the first group of a type, which is enough because each type is looked for with one group in
  // mind.
  const findGroup = async (type: string) => {
    const { groups } = EngineeringReview.parse((await office.get(path)).body);
    return groups.find((group) => group.type === type);
  };
  for (const type of ['MUFFE_TRANSIT_REVIEW', 'HEADER_DETAIL_MISMATCH']) {
    // Must be read before the confirmation, after which the group can't be found any more. The old
    // id is then used again below.
    const groupId = (await findGroup(type))?.id;
    expect((await send(draft, { kind: 'CONFIRM_REVIEW_GROUP', groupId })).status).toBe(200);
    expect(await findGroup(type)).toBeUndefined();
    // A second confirmation with the old id is refused with a message that the group is settled.
    expect((await send(draft, { kind: 'CONFIRM_REVIEW_GROUP', groupId })).body.message).toMatch(/erledigt/);
  }
  // Confirming doesn't always set a status: the two splice rows become CONFIRMED, but the wrong
  // header is set to the 2 bundles that the details have.
  expect(listEdits(draft)).toEqual(['SpliceMap!J4 CONFIRMED', 'SpliceMap!J5 CONFIRMED', 'KVz!H2 2']);

  const group = await findGroup('ADDRESS_MISSING');
  const defer = { kind: 'DEFER_GROUP', groupId: group?.id, objectLabel: 'KVz 202', reason: 'Ortstermin' };
  // The request to defer succeeds, but the session stays invalid, because the address is still
  // missing.
  expect((await send(draft, defer)).body.session.summary.valid).toBe(false);
  expect(await findGroup('ADDRESS_MISSING')).toMatchObject({
    resolutionState: 'DEFERRED',
    deferred: { reason: 'Ortstermin' },
  });
  // The client may repeat the request after a lost answer.
  const changeCount = draft.changes.length;
  expect((await send(draft, defer)).status).toBe(200);
  expect(draft.changes).toHaveLength(changeCount);
  // A missing address needs a value, so this group can't be settled by a confirmation, even after
  // it was deferred.
  expect((await send(draft, { kind: 'CONFIRM_REVIEW_GROUP', groupId: group?.id })).body.message).toMatch(
    /genügt keine Bestätigung/,
  );
});

it('links cables to the POP that gets its own row instead of the automatic one', async () => {
  const { store } = server;
  // Without a row in the PoP sheet the import makes up a POP with the key `pop:auto`, to which the
  // next change refers.
  const draft = addDraft({ ...soundConcept, PoP: [] });
  // Stores an earlier decision that links the automatic POP to P-1, before a row for P-1 exists.
  // The action must cope with this decision when it adds the row.
  changeImport(draft, store.changeBy(findDemoRecord(store.records.users, 'login', 'office')), {
    kind: 'POP',
    review: { decision: 'LINK_REFERENCE', nodeId: 'pop:auto', referenceKey: 'pop:P-1' },
  });
  expect((await send(draft, pop)).status).toBe(200);
  expect(findErrors(draft)).toEqual([]);
  // The first cable is row 2, one of the two that `pop` links. Its start must be the new row and
  // no longer the automatic POP.
  expect(modelOf(draft, 'de').cables[0]?.endA.key).toBe('pop:P-1');

  // `linkCableIds` is the full list of linked cables and not an addition: Cables-6, which is VK
  // 202, is left out here and loses its start. This is only a preview, so the draft keeps the
  // link.
  const { valid, details } = await check(draft, { ...pop, linkCableIds: ['Cables-2'] });
  expect(valid).toBe(true);
  expect(details[0]).toBe('VK 202: — → KVz 202 (bisher PoP-01 → KVz 202)');
});
