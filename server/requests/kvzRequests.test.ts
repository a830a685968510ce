/*
 * Checks that work on a KVz leads to the same records online and offline, and how versions, rights
 * and numbers limit changes. Two servers start with the same demo data; the first test sends the
 * work singly to one and as a batch to the other, then compares the projects. The later tests
 * continue on the first server, and pick other KVz so that they don't depend on what the first
 * test changed.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { findDemoRecord } from '../findDemoRecord.ts';
import { makeTestOperation, type TestOperationParts } from '../operations/makeTestOperation.ts';
import type { ProjectRecord } from '../records/project.ts';
import { type StartedServer, startServer } from '../startServer.ts';
import { TestClient } from '../TestClient.ts';

let servers: [online: StartedServer, offline: StartedServer];
beforeAll(async () => {
  servers = [await startServer(), await startServer()];
});
afterAll(() => Promise.all(servers.map((server) => server.close())));

type OnlineRequest = [method: string, path: string, body: object];

it('stores the same records whether the work on a KVz is recorded online or offline', async () => {
  const [online, offline] = servers.map(({ store }) =>
    findDemoRecord(store.records.projects, 'name', 'Auenviertel'),
  ) as [ProjectRecord, ProjectRecord];
  // The ids come from the online project but are used for both servers, so the demo data must have
  // the same ids at every start.
  const kvz = findDemoRecord(online.kvz, 'number', 'KVz 3').id;
  const bare = findDemoRecord(online.kvz, 'number', 'KVz 2').id;
  const cable = findDemoRecord(online.cables, 'cableDesignation', 'VK 3 Lindenallee');
  const [atMuffe, atKvz] = cable.ends;
  const marked = { marker: 17.25, physicalLabelInstalled: true };
  const drum = { ...marked, cableDrumId: null };
  // Each entry pairs an online request with the arguments that describe the same work as an
  // offline operation. The forms differ: for cassettes, the online request repeats the planned
  // number, while the offline operation names only the installed one. The label and the length of
  // one KVz are both sent with version 0, since changing one doesn't outdate the other.
  const work: [OnlineRequest, TestOperationParts][] = [
    [
      ['PATCH', `/kvz/${kvz}/checklist/END_CAPS`, { completed: true, version: 0 }],
      ['KVZ_CHECKLIST', 'Kvz', kvz, { code: 'END_CAPS', completed: true }, 0],
    ],
    [
      ['PATCH', `/kvz/${kvz}/checklist/PIPES`, { completed: false, version: 1 }],
      ['KVZ_CHECKLIST', 'Kvz', kvz, { code: 'PIPES', completed: false }, 1],
    ],
    [
      ['PATCH', `/kvz/${kvz}/cassettes`, { plannedCassettes: 4, installedCassettes: 4, version: 0 }],
      ['KVZ_CASSETTES', 'Kvz', kvz, { installed: 4 }, 0],
    ],
    [
      ['PATCH', `/cables/${cable.id}/ends/A`, { ...marked, version: atMuffe.version }],
      ['CABLE_MARKER', 'CableEnd', atMuffe.id, marked, atMuffe.version],
    ],
    [
      ['PATCH', `/cables/${cable.id}/ends/B`, { ...drum, version: atKvz.version }],
      ['CABLE_MARKER', 'CableEnd', atKvz.id, drum, atKvz.version],
    ],
    [
      ['PATCH', `/kvz/${bare}/label`, { cableLabelInstalled: true, version: 0 }],
      ['KVZ_LABEL', 'Kvz', bare, { installed: true }, 0],
    ],
    [
      ['PATCH', `/kvz/${bare}/length`, { cableLength: 120.5, version: 0 }],
      ['KVZ_LENGTH', 'Kvz', bare, { length: 120.5 }, 0],
    ],
    [
      ['POST', `/kvz/${kvz}/comments`, { text: 'Tür klemmt', itemCode: 'PIPES' }],
      ['COMMENT', 'Kvz', kvz, { text: 'Tür klemmt', itemCode: 'PIPES' }],
    ],
  ];

  const commentCount = online.comments.size;
  const atDesk = await TestClient.signedIn(servers[0].address, 'crew8');
  // Sent one after another, so the order matches that of the batch.
  for (const [[method, path, body]] of work) {
    expect(await atDesk.send(method, `/projects/${online.id}${path}`, body)).toMatchObject({ status: 200 });
  }
  const inField = await TestClient.signedIn(servers[1].address, 'crew9');
  const place = { userId: userIdOf(servers[1], 'crew9'), projectId: offline.id };
  const operations = work.map(([, parts]) => makeTestOperation(place, ...parts));
  const delivered = await inField.send('POST', `/projects/${offline.id}/offline/batch`, { operations });
  // The batch reports a status for each operation, so a single refusal would not show in the
  // status of the whole answer.
  expect(delivered.body.results.map(({ status }: { status: number }) => status)).toEqual(work.map(() => 200));

  // Checked separately, since equal projects would not reveal a comment that both ways had stored
  // twice.
  expect(online.comments.size).toBe(commentCount + 1);
  expect(describe(online, userIdOf(servers[0], 'crew8'))).toEqual(describe(offline, place.userId));
});

it('lets crews change the number of installed cassettes, and only the office the planned number', async () => {
  const [server] = servers;
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 5');
  const count = async (
    login: string,
    plannedCassettes: number,
    installedCassettes: number,
    version: number,
  ) => {
    const client = await TestClient.signedIn(server.address, login);
    const counts = { plannedCassettes, installedCassettes, version };
    const answer = await client.send('PATCH', `/projects/${project.id}/kvz/${kvz.id}/cassettes`, counts);
    // Gives the error code of a refusal, or else the new version, so one comparison covers both
    // outcomes.
    return answer.body.code ?? answer.body.cassetteVersion;
  };
  const version = kvz.cassetteVersion;
  expect(await count('crew1', 6, 2, version)).toBe('FORBIDDEN');
  expect(await count('office', 6, 2, version)).toBe(version + 1);
  // The planned number 4 differs from the stored 6, which a crew may not change, but the version
  // is outdated as well. The answer must name the version, so that the crew reloads instead of
  // being told it lacks the right.
  expect(await count('crew1', 4, 3, version)).toBe('STALE_WRITE');
  expect(await count('crew1', 6, 3, version + 1)).toBe(version + 2);
});

it('refuses a number that is already taken, but keeps older KVz with the same number editable', async () => {
  const [server] = servers;
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const older = findDemoRecord(project.kvz, 'number', 'KVz 6');
  // Written straight into the store, since the requests refuse duplicates. The no-break space
  // makes the text differ from "KVz 7", though it counts as the same number.
  older.number = 'KVz\u00a07';
  const office = await TestClient.signedIn(server.address, 'office');
  const path = `/projects/${project.id}/kvz`;
  const place = { address: 'Am Ring 3', latitude: null, longitude: null };
  const create = (number: string) => office.send('POST', path, { ...place, number });
  // Reads the version at the time of the call, so the second change below carries the version that
  // the first one left.
  const change = (number: string) =>
    office.send('PATCH', `${path}/${older.id}`, { ...place, number, version: older.version });

  // A thin space doesn't make a new number either, so this collides with "KVz 8".
  expect(await create('KVz\u20098')).toMatchObject({ status: 409, body: { code: 'CONFLICT' } });
  // The number is a duplicate but unchanged, so the new address is accepted. Changing to another
  // taken number is refused.
  expect(await change(older.number)).toMatchObject({ status: 200, body: { address: 'Am Ring 3' } });
  expect(await change('KVz 8')).toMatchObject({ status: 409 });
  // Now the unusual space is in the stored number and the plain one in the request, so both sides
  // must be normalised for the comparison.
  older.number = 'KVz\u00a06';
  expect(await create('KVz 6')).toMatchObject({ status: 409 });
});

function userIdOf({ store }: StartedServer, login: string): string {
  return findDemoRecord(store.records.users, 'login', login).id;
}

/**
 * Describes the project without the values that differ between online and offline writes: the user, times and new
 * ids.
 */
function describe(project: ProjectRecord, workerId: string): unknown {
  const text = JSON.stringify({ ...project, appliedOperations: null }, (_, value) => {
    // JSON would write a map as an empty object and hide its records. The keys are dropped, since
    // they can be new ids.
    if (value instanceof Map) return [...value.values()];
    if (typeof value !== 'string') return value;
    // Must come before the pattern for ids, which could otherwise replace the user's id with
    // another word.
    if (value === workerId) return 'worker';
    if (/^\d{4}-\d\d-\d\dT/.test(value)) return 'time';
    // Matches ids of 36 characters, except those whose second block starts with "de00". Those stay
    // as they are, so references to the wrong record still show up as a difference.
    return /^[\da-f]{8}-(?!de00)[\da-f-]{27}$/.test(value) ? 'new id' : value;
  });
  // Parsed again so that the comparison ignores the order of fields and can point to the one that
  // differs.
  return JSON.parse(text);
}
