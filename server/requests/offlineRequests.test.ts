/*
 * Tests the offline requests, photo uploads and the handling of trashed projects against a server
 * that is started afresh for each test. The server runs in the same process, so the tests send
 * requests as a crew member and then read, or even alter, the server's records directly. Helpers
 * at the end build operations for the current user and project, deliver them as a batch and fetch
 * packages. They read variables that are set before each test, so they can only be called from
 * within one.
 */
import { createHash, randomUUID } from 'node:crypto';
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { OfflinePackage } from '../../src/core/contracts/offlinePackage.ts';
import { approvePlan } from '../changes/approvePlan.ts';
import { createRevision } from '../changes/createRevision.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { makeTestOperation, type TestOperationParts } from '../operations/makeTestOperation.ts';
import { found } from '../Refusal.ts';
import { findActivePlan } from '../records/findPlan.ts';
import type { ProjectRecord } from '../records/project.ts';
import { type StartedServer, startServer } from '../startServer.ts';
import { TestClient } from '../TestClient.ts';

let server: StartedServer;
let crew: TestClient;
let userId: string;
let project: ProjectRecord;
beforeEach(async () => {
  // A new server for each test keeps versions predictable: items that one test has ticked are back
  // at their initial version in the next.
  server = await startServer({ forTests: true });
  crew = await TestClient.signedIn(server.address, 'crew1');
  userId = (await crew.get('/auth/me')).body.user.id;
  project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
});
afterEach(() => server.close());

describe('a batch', () => {
  it('is applied in order and only once, and gets the same answer when it is repeated', async () => {
    const kvz = findDemoRecord(project.kvz, 'number', 'KVz 2');
    // The base versions form a chain: the first tick expects version 0 and produces 1, the second
    // expects 1 and produces 2. Applied in the reverse order, the batch would not give three
    // successes.
    const on = tick(kvz.id, 'PIPES', true, 0);
    const off = { ...tick(kvz.id, 'PIPES', false, 1), dependsOn: [on.operationId] };
    // The copy needs an id of its own, because an operation with a known id is answered as a
    // repetition instead of being applied.
    const comment = { ...on, operationId: randomUUID(), operationType: 'COMMENT', payload: { text: 'Nass' } };
    const first = await deliver(on, off, comment);
    expect(first.map(({ status }) => status)).toEqual([200, 200, 200]);
    // Compares the complete answers, including the time of application, so a repetition has to
    // return the first result and not a new one.
    expect(await deliver(on, off, comment)).toEqual(first);
    // Two changes give version 2. Had the repeated batch been applied again, the version would
    // have moved on and the comment would exist twice.
    expect(kvz.checklist[0]).toMatchObject({ completed: false, version: 2, updatedById: userId });
    expect([...project.comments.values()].filter(({ text }) => text === 'Nass')).toHaveLength(1);
  });

  it.each([
    [
      'a change that already exists, without a new version',
      false,
      5,
      { result: { resolution: 'ALREADY_SATISFIED' } },
      0,
    ],
    ['a stale write with a conflict', true, 5, { status: 409, code: 'STALE_WRITE' }, 0],
    ['a write based on the current version', true, 0, { result: { applied: true } }, 1],
  ])('answers %s', async (_, completed, baseVersion, expected, version) => {
    const kvz = findDemoRecord(project.kvz, 'number', 'KVz 2');
    // The item starts unticked at version 0. Unticking it is already satisfied, so even the wrong
    // base version 5 does no harm; ticking it is a real change, which fails on base 5 and succeeds
    // on base 0, giving version 1.
    expect(await deliver(tick(kvz.id, 'CABLE', completed, baseVersion))).toMatchObject([expected]);
    expect(kvz.checklist[2]?.version).toBe(version);
  });

  it('holds back operations that depend on a refused one, and applies the others', async () => {
    const kvz = findDemoRecord(project.kvz, 'number', 'KVz 2');
    // The item is at version 0, so base 7 is stale. The next operation builds on the version that
    // this one would have produced, and the third one depends on neither.
    const stale = tick(kvz.id, 'PIPES', true, 7);
    const next = { ...tick(kvz.id, 'PIPES', true, 8), dependsOn: [stale.operationId] };
    const other = tick(kvz.id, 'CABLE', true, 0);
    const results = await deliver(stale, next, other);
    // The dependent operation gets a code of its own instead of STALE_WRITE, although its base
    // version 8 doesn't match either.
    expect(results.map(({ status, code }) => code ?? status)).toEqual([
      'STALE_WRITE',
      'OFFLINE_DEPENDENCY_PENDING',
      200,
    ]);
    const operationIds = [stale, next, other].map(({ operationId }) => operationId);
    const answer = await crew.send('POST', path('/offline/status'), { operationIds });
    // Refused operations don't count as applied, so a device can tell from this answer which ones
    // it still has to deliver.
    expect(answer.body).toEqual({ applied: [other.operationId] });
  });

  it('is refused completely if it contains an operation of another user', async () => {
    const kvz = findDemoRecord(project.kvz, 'number', 'KVz 2');
    const foreign = { ...tick(kvz.id, 'CABLE', true, 0), userId: randomUUID() };
    // The crew's own valid operation comes first, so this also proves that the whole batch is
    // checked before anything is applied.
    const operations = [tick(kvz.id, 'PIPES', true, 0), foreign];
    const answer = await crew.send('POST', path('/offline/batch'), { operations });
    expect(answer).toMatchObject({ status: 403, body: { code: 'OFFLINE_ACCOUNT_MISMATCH' } });
    expect(kvz.checklist[0]?.completed).toBe(false);
  });

  it('increments the version of a Muffe’s direction when it writes the marker of the cable', async () => {
    const muffe = findDemoRecord(project.muffen, 'designation', 'M1');
    const cable = findDemoRecord(project.cables, 'cableDesignation', 'VK 2 Lindenallee');
    const direction = muffe.works.find(({ cableId }) => cableId === cable.id);
    // With a direction at version 0, the marker raises it to 1, the second operation is based on
    // 1, and the direction ends at 2. If writing the marker left the direction alone, the second
    // operation would be stale.
    const before = direction?.version ?? 0;
    const [end] = cable.ends;
    const marker = operation('CABLE_MARKER', 'CableEnd', end.id, { marker: 12.5 }, end.version);
    const prepare = operation(
      'MUFFE_DIRECTION',
      'MuffeCableWork',
      direction?.id ?? '',
      { prepared: true },
      before + 1,
    );
    expect((await deliver(marker, prepare)).map(({ status }) => status)).toEqual([200, 200]);
    expect(direction?.version).toBe(before + 2);
  });

  it('is only allowed to complete splices of the plan in force', async () => {
    // The plan reference comes from a package, as it would on a device, and is sent back with the
    // operation.
    const { objects } = await fetchPackage();
    const muffe = objects.find(({ label }) => label === 'S1 · M1');
    const open = muffe?.assignments?.find(
      ({ progress }) => progress.startedAt === null && !progress.completed,
    );
    const plan = open?.offline?.plan ?? undefined;
    const done = { completed: true };
    const splice = () => operation('SPLICE_COMPLETE', 'SpliceAssignment', open?.id ?? '', done, 0);
    // Only the signature differs from the plan in force; everything else in the reference stays
    // correct, so the refusal must come from the signature.
    const [changed] = await deliver({ ...splice(), plan: plan && { ...plan, signature: 'f'.repeat(64) } });
    expect(changed).toMatchObject({ status: 409, code: 'OFFLINE_PLAN_CHANGED' });
    expect(await deliver({ ...splice(), plan })).toMatchObject([{ status: 200, result: { applied: true } }]);
  });
});

describe('a package', () => {
  it('contains exactly the writes with an earlier time than its own', async () => {
    const kvz = findDemoRecord(project.kvz, 'number', 'KVz 2');
    // Even versions tick the item and odd ones untick it. Each write is therefore a real change
    // that raises the version by one, not one that is already satisfied.
    for (let version = 0; version < 20; version += 1) {
      // Both requests are sent without waiting for each other, so either may be handled first. The
      // rounds give both orders a chance to occur.
      const [[written], offlinePackage] = await Promise.all([
        deliver(tick(kvz.id, 'PIPES', version % 2 === 0, version)),
        fetchPackage(`?ids=${kvz.id}`),
      ]);
      const packed = offlinePackage.snapshots[0]?.data.checklist?.[0]?.version;
      // The comparison is strict: a package with the same time as the write must not contain it.
      // In the round with version 4, a later package holds version 5 and any other holds 4.
      const isLater = offlinePackage.issuedAt > (written?.result?.appliedAt ?? '');
      expect(packed).toBe(isLater ? version + 1 : version);
    }
  });

  it('contains the requested objects with their cables, and omits unknown ids', async () => {
    const muffe = findDemoRecord(project.muffen, 'designation', 'M4');
    const offlinePackage = await fetchPackage(`?ids=${muffe.id},${randomUUID()}`);
    // Two ids were requested, but only the known one is counted.
    expect(offlinePackage).toMatchObject({ objectCount: 1, assignmentCount: 1, schemaVersion: 1 });
    const labels = offlinePackage.cables.map(({ label }) => label);
    expect(labels).toEqual(['HK 3 Südring', 'VK 5 Gartenstraße', 'L-11']);
    expect(offlinePackage.user.id).toBe(userId);
  });
});

describe('a photo', () => {
  const bytes = Buffer.from('an image, as far as the server cares');

  it('is stored once with exactly its bytes, and removed once', async () => {
    const { wire, send } = photo();
    // The header declares the size and hash of the full image, so the shorter body matches
    // neither.
    const damaged = await send(Buffer.from('half an im'));
    expect(damaged).toMatchObject({ status: 422, body: { code: 'PHOTO_METADATA_INVALID' } });

    // The refused attempt used the same operation id, so a refusal must not use up the id.
    const first = await send(bytes);
    // The photo takes over the id of the operation, which is why the addresses below can be built
    // from it.
    expect(first).toMatchObject({ status: 200, body: { applied: true, photoId: wire.operationId } });
    expect((await send(bytes)).body).toEqual(first.body);
    const image = path(`/work-photos/${wire.operationId}/image`);
    expect((await crew.get(image)).body).toEqual(bytes);

    const remove = operation('PHOTO_DELETE', 'Kvz', wire.objectId, { photoId: wire.operationId }, 0);
    const address = path(`/work-photos/${wire.operationId}/remove`);
    const removed = await crew.send('POST', address, remove);
    expect(removed).toMatchObject({ status: 200, body: { applied: true } });
    // The same removal is sent again and gets its first answer, although the photo no longer
    // exists by then.
    expect((await crew.send('POST', address, remove)).body).toEqual(removed.body);
    expect((await crew.get(image)).status).toBe(404);
  });

  it('keeps its bytes if a device uses the same id in another project', async () => {
    const { wire, send } = photo();
    await send(bytes);
    const other = findDemoRecord(server.store.records.projects, 'name', 'Feldstraße');
    const foreign = Buffer.from('foreign bytes');
    // The id is the same but the project and the content differ. Storage that went by the id alone
    // would overwrite the first image.
    const answer = await photo(other, foreign, wire.operationId).send(foreign);
    expect(answer.body).toMatchObject({ applied: true });
    expect((await crew.get(path(`/work-photos/${wire.operationId}/image`))).body).toEqual(bytes);
  });

  it('is refused while the company’s drive can’t store it', async () => {
    const { send } = photo();
    const { photoStorage } = findDemoRecord(server.store.records.companies, 'id', project.companyId);
    // Selecting the drive without a connection is enough to make uploads fail. Once the connection
    // is set below, the same upload goes through.
    photoStorage.provider = 'GOOGLE_DRIVE';
    expect(await send(bytes)).toMatchObject({ status: 503, body: { code: 'PHOTO_DRIVE_UNAVAILABLE' } });
    const connection = { accountEmail: 'fotos@example.com', conduct: 'WORKS', status: 'CONNECTED' } as const;
    photoStorage.drives.GOOGLE_DRIVE.connection = connection;
    expect((await send(bytes)).body).toMatchObject({ applied: true, deliveryStatus: 'DRIVE_CONFIRMED' });
  });

  it('is reported with the delivery status that a test has set', async () => {
    const { send } = photo();
    server.testControls.holdPhotos('PENDING');
    expect((await send(bytes)).body.deliveryStatus).toBe('PENDING');
    server.testControls.holdPhotos(null);
    // The same operation is sent twice with different outcomes, so the delivery status follows the
    // current state and isn't frozen with the first answer.
    expect((await send(bytes)).body.deliveryStatus).toBe('SYNCED');
  });

  it('of a splice is refused once the plan was replaced, while photos of the Muffe are still accepted', async () => {
    const muffe = findDemoRecord(project.muffen, 'designation', 'M1');
    const plan = found(findActivePlan(project, muffe.id));
    const [splice] = plan.assignments;
    const scope = { type: 'SPLICE', assignmentId: splice?.id, planId: plan.id };
    // Each call makes a new operation id; with a repeated id, the second attempt for the splice
    // could be answered from the first.
    const send = (work: object) => photo(project, bytes, randomUUID(), ['Muffe', muffe.id, work]).send(bytes);
    expect(await send({ taskId: splice?.id, scope })).toMatchObject({ status: 200 });
    const change = server.store.changeBy(findDemoRecord(server.store.records.users, 'login', 'office'));
    // The revision is created first and then approved, which replaces the plan that the splice
    // belongs to.
    approvePlan(project, change, createRevision(project, change, plan), undefined);
    expect((await send({ taskId: splice?.id, scope })).body.code).toBe('PHOTO_WORK_CHANGED');
    // A general photo refers to the Muffe and names no plan, so the replacement doesn't affect it.
    expect(await send({ taskId: muffe.id, scope: { type: 'GENERAL' } })).toMatchObject({ status: 200 });

    const { objects } = await fetchPackage(`?ids=${muffe.id}`);
    // The new plan has assignments with ids of their own. The package must list exactly these,
    // without the id of the replaced splice.
    const planned = findActivePlan(project, muffe.id)?.assignments.map(({ id }) => id);
    expect(objects[0]?.assignments?.map(({ id }) => id)).toEqual(planned);
    expect(planned).not.toContain(splice?.id);
  });

  type Work = readonly [kind: 'Kvz' | 'Muffe', objectId: string, work: object];

  // Builds the upload for the given content, but leaves the bytes to the caller of send, so that a
  // test can deliver a body that doesn't match its metadata. The default work belongs to the
  // project passed in, not to the project of the test.
  function photo(at = project, content = bytes, operationId: string = randomUUID(), work = itemOf(at)) {
    const [kind, objectId, subject] = work;
    const upload = makeTestOperation({ userId, projectId: at.id }, 'PHOTO_UPLOAD', kind, objectId, {
      ...subject,
      comment: '',
      capturedAt: new Date().toISOString(),
      timeSource: 'CAMERA',
      gps: null,
      mime: 'image/jpeg',
      byteSize: content.length,
      width: 640,
      height: 480,
      sha256: createHash('sha256').update(content).digest('hex'),
      watermarkVersion: 0,
    });
    const wire = { ...upload, operationId };
    // The body consists of the raw image, so the operation travels in a header. Encoding it as
    // base64url keeps every character of the JSON valid there.
    const header = Buffer.from(JSON.stringify(wire)).toString('base64url');
    const send = (sent: Buffer) =>
      crew.send('POST', `/projects/${at.id}/work-photos/upload`, new Blob([Uint8Array.from(sent)]), {
        'X-Photo-Operation': header,
      });
    return { wire, send };
  }

  // Picks a cabinet by number within the given project, so each project used with the default work
  // needs one called KVz 1.
  function itemOf({ kvz: cabinets }: ProjectRecord): Work {
    const { id, checklist } = findDemoRecord(cabinets, 'number', 'KVz 1');
    return [
      'Kvz',
      id,
      { taskId: id, scope: { type: 'KVZ_CHECKLIST', itemId: checklist[0]?.id, code: 'PIPES' } },
    ];
  }
});

it('replays a stale change of a checklist item unless the item has been changed since', async () => {
  const muffe = findDemoRecord(project.muffen, 'designation', 'M2');
  const enclosure = { code: 'ENCLOSURE', completed: true };
  const late = operation('MUFFE_CHECKLIST', 'Muffe', muffe.id, enclosure, 9);
  const replay = (wire: object) => crew.send('POST', path('/offline/replay'), wire);
  // The item was last updated after this time, which counts as a change since the crew recorded
  // its own.
  const tooLate = { ...late, operationId: randomUUID(), createdAt: '2020-01-01T00:00:00.000Z' };
  // This has to come before the successful replay. Afterwards the item would already be completed,
  // and the old operation would be satisfied instead of refused.
  expect(await replay(tooLate)).toMatchObject({ status: 409, body: { code: 'STALE_WRITE' } });
  expect(await replay(late)).toMatchObject({ status: 200, body: { applied: true, status: 'SYNCED' } });
  // The version goes from 0 to 1 and not from 9 to 10: the replay builds on the item's current
  // version, not on the recorded one.
  expect(muffe.checklist[0]).toMatchObject({ completed: true, version: 1 });
});

it('refuses requests for a project in the trash, except its lifecycle and the reports of devices', async () => {
  server.testControls.trashProject(project.id);
  const report = { deviceId: 'tablet', pendingCount: 3, photoCount: 1 };
  expect(await crew.get(path(''))).toMatchObject({ status: 410, body: { code: 'PROJECT_DELETED' } });
  expect(await crew.get(path('/offline/package'))).toMatchObject({ status: 410 });
  expect((await crew.get(path('/lifecycle'))).body).toEqual({ deleted: true });
  expect((await crew.send('POST', path('/offline/blocked'), report)).status).toBe(200);
  server.testControls.restoreProject(project.id);
  expect((await crew.get(path(''))).status).toBe(200);
});

function path(below: string): string {
  return `/projects/${project.id}${below}`;
}

/**
 * One entry of a batch's answer. A refused operation has a code, an applied one a result.
 */
interface Result {
  readonly status: number;
  readonly code?: string;
  readonly result?: { readonly appliedAt: string };
}

/**
 * The results come back in the order of the operations, so tests can match them by position.
 */
async function deliver(...operations: object[]): Promise<Result[]> {
  return (await crew.send('POST', path('/offline/batch'), { operations })).body.results;
}

/**
 * Parsing checks the answer against the contract, so each test that fetches a package also checks
 * its shape.
 */
async function fetchPackage(query = ''): Promise<OfflinePackage> {
  return OfflinePackage.parse((await crew.get(path(`/offline/package${query}`))).body);
}

function tick(kvzId: string, code: string, completed: boolean, baseVersion: number) {
  return operation('KVZ_CHECKLIST', 'Kvz', kvzId, { code, completed }, baseVersion);
}

/**
 * Fills in the signed-in user and the test's project. To imitate another user, a test overrides
 * the user id afterwards.
 */
function operation(...parts: TestOperationParts) {
  return makeTestOperation({ userId, projectId: project.id }, ...parts);
}
