import { afterAll, beforeAll, expect, it } from 'vitest';
import type { ActionOf } from '../../src/core/contracts/engineeringActions.ts';
import { EngineeringAnswer } from '../../src/core/contracts/engineeringReview.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { addImport } from '../project-imports/changeImport.ts';
import { hashModel } from '../project-imports/describeSession.ts';
import { type FullImport, isFullImport, modelOf } from '../project-imports/modelOf.ts';
import { type Concept, toWorkbook } from '../project-imports/samples/Concept.ts';
import { soundConcept } from '../project-imports/samples/soundConcept.ts';
import { type StartedServer, startServer } from '../startServer.ts';
import { TestClient } from '../TestClient.ts';

let server: StartedServer;
let office: TestClient;
beforeAll(async () => {
  server = await startServer({ forTests: true });
  office = await TestClient.signedIn(server.address, 'office');
});
afterAll(() => server.close());

function addDraft(concept: Concept): FullImport {
  const { store } = server;
  const user = findDemoRecord(store.records.users, 'login', 'office');
  const draft = addImport(store.records, user.companyId, store.changeBy(user), toWorkbook(concept));
  if (!isFullImport(draft)) throw new Error('A workbook is a full import.');
  return draft;
}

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
  return EngineeringAnswer.parse((await send(draft, action, { dryRun: true })).body).impact;
}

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

it('tells what an action would change, and changes it only when asked to', async () => {
  const draft = addDraft(soundConcept);
  const told = [
    'KVz 202: Adresse Bahnhofstraße 14b, 12345 (bisher Bahnhofstraße 14), Ort Neustadt (bisher Musterstadt), Typ Gr. 2 (bisher Gr. 1)',
  ];
  expect(await check(draft, address)).toMatchObject({ valid: true, affectedCables: 0, details: told });
  expect(draft).toMatchObject({ version: 1, changes: [] });

  const { body } = await send(draft, address);
  expect(EngineeringAnswer.parse(body)).toMatchObject({ dryRun: false, session: { version: 2, errors: [] } });
  expect(modelOf(draft, 'de').kvzs[1]).toMatchObject({
    number: 'KVz 202',
    address: 'Bahnhofstraße 14b, 12345, Neustadt',
    metadata: { housingType: 'Gr. 2' },
  });
  expect(draft.changes).toMatchObject([{ panel: 'ENGINEERING', objectLabel: 'KVz 202' }]);
  // Its answer may have been lost: the same again changes nothing more.
  expect((await send(draft, address)).status).toBe(200);
  expect(draft.changes).toHaveLength(1);
});

it.each<[code: string, action: object, members?: object]>([
  ['PHYSICAL_VALIDATION_REJECTED', { ...address, number: 'KVz 201' }],
  ['PHYSICAL_VALIDATION_REJECTED', { ...address, address: '' }],
  ['PHYSICAL_VALIDATION_REJECTED', { ...address, objectId: 'KVz-9' }],
  ['REVIEW_REVISION_STALE', address, { expectedVersion: 0 }],
])('refuses with %s what can not be done', async (code, action, members) => {
  const draft = addDraft(soundConcept);
  expect((await send(draft, action, members)).body.code).toBe(code);
  expect(draft.changes).toEqual([]);
});
