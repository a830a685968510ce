import { expect, test } from 'vitest';
import { ApiError } from '../core/api/ApiError.ts';
import { createServerClient } from '../core/api/createServerClient.ts';
import { parseOperationWire } from '../core/contracts/operations.ts';
import type { PhotoMetadata } from '../core/contracts/photos.ts';
import type { FieldOperationRequest, OfflineLayer, OfflineWindow, QueuedOperation } from './offlineTypes.ts';
import { selectPackageOperations } from './packages/selectPackageOperations.ts';
import {
  CREW,
  createTestServer,
  loseAnswer,
  OTHER_CREW,
  refuse,
  type TestServer,
} from './testing/createTestServer.ts';
import { openTestWindow, prepareDevice, tickCabinet } from './testing/openTestWindow.ts';
import {
  PROJECT_ID,
  testAssignment,
  testCable,
  testId,
  testObject,
  testPackage,
} from './testing/workFixtures.ts';

test('delivers checklist items recorded offline exactly once and in order', async () => {
  const server = createTestServer();
  const { layer, device } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  device.isOnline = false;
  await tickCabinet(layer, true);
  await tickCabinet(layer, false);
  await tickCabinet(layer, true, { code: 'GAS_STOPS' });
  await layer.runSync(true);
  expect(layer.getSyncState().error).toBe('OFFLINE_NO_NETWORK');

  device.isOnline = true;
  await layer.runSync();
  expect(layer.getSyncState()).toMatchObject({
    server: true,
    syncing: false,
    error: null,
    lastSyncedCount: 3,
  });
  expect(server.applied.map(({ payload }) => payload)).toEqual([
    { code: 'PIPES', completed: true },
    { code: 'GAS_STOPS', completed: true },
    { code: 'PIPES', completed: false },
  ]);
  expect(await states(layer)).toEqual(['SYNCED', 'SYNCED', 'SYNCED']);
});

test('delivers a splice at a POP after the entries at its cabinet, even if one was entered twice', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  const assignment = testAssignment('splice', {
    blocked: 'WORK_KVZ_NOT_READY',
    offline: { objectId: testId('pop'), dependencyKvzIds: [testId('kvz1')] },
  });
  const pop = testObject('pop', { kind: 'Pop', assignments: [assignment] });
  await layer.storePackage(
    testPackage([
      [pop, {}],
      [testObject('kvz1'), { installedCassettes: 0 }],
    ]),
  );
  await installCassettes(layer, 3);
  await installCassettes(layer, 4);
  await layer.queueFieldOperation({
    projectId: PROJECT_ID,
    objectId: assignment.id,
    objectType: 'SpliceAssignment',
    operationType: 'SPLICE_COMPLETE',
    payload: { completed: true },
    baseVersion: 0,
    plan: { id: testId('plan'), version: 1, signature: 's'.repeat(64) },
  });
  await layer.runSync();
  expect(server.applied.map(({ payload }) => payload)).toEqual([
    { installed: 3 },
    { installed: 4 },
    { completed: true },
  ]);
});

test('simultaneous writes of two windows to the same record build on each other', async () => {
  const server = createTestServer();
  const name = crypto.randomUUID();
  const [first, second] = [openTestWindow(server, name).layer, openTestWindow(server, name).layer];
  await prepareDevice(first);
  await second.openDeviceVault();
  const results = await Promise.all(
    [1, 2, 3, 4].map((count) => installCassettes(count % 2 ? first : second, count)),
  );
  expect(results.map((queued) => queued?.localSequence).sort()).toEqual([1, 2, 3, 4]);
  // The last message between the windows may still be in flight.
  await expect.poll(async () => (await first.listOperations()).length).toBe(4);
  const queue = await first.listOperations();
  expect(queue.map(({ wire }) => wire.baseVersion)).toEqual([0, 1, 2, 3]);
  expect(queue.slice(1).map(({ wire }) => wire.dependsOn)).toEqual(
    queue.slice(0, -1).map(({ wire }) => [wire.operationId]),
  );
  await second.runSync();
  expect(server.applied).toHaveLength(4);
  await expect.poll(() => states(first)).toEqual(['SYNCED', 'SYNCED', 'SYNCED', 'SYNCED']);
});

test('a stale cache doesn’t make the queue skip a write as redundant', async () => {
  const server = createTestServer();
  const name = crypto.randomUUID();
  const first = openTestWindow(server, name).layer;
  const deafChannel = { postMessage() {}, addEventListener() {}, removeEventListener() {} };
  const second = openTestWindow(server, name, { channel: deafChannel }).layer;
  await prepareDevice(first);
  await second.openDeviceVault();
  expect(await tickCabinet(second, false)).toBeUndefined();
  await tickCabinet(first, true);
  await tickCabinet(second, false);
  await second.runSync();
  expect(server.applied.map(({ payload }) => payload)).toMatchObject([
    { completed: true },
    { completed: false },
  ]);
});

test('an operation whose answer was lost is applied once and doesn’t conflict with the next one', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  await tickCabinet(layer, true);
  server.injectFault(/batch$/, loseAnswer);
  await layer.runSync();
  expect(await states(layer)).toEqual(['RETRYABLE_ERROR']);
  await layer.runSync(true);
  expect(await states(layer)).toEqual(['SYNCED']);
  expect(server.applied).toHaveLength(1);
  await tickCabinet(layer, false);
  await layer.runSync();
  expect(await states(layer)).toEqual(['SYNCED', 'SYNCED']);
  expect(layer.getSyncState().error).toBeNull();
});

test('a refused write blocks writes that depend on it, but not a new write based on fresh data', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  await installCassettes(layer, 1);
  await installCassettes(layer, 2);
  server.items.set(`${testId('kvz1')}|KVZ_CASSETTES`, { version: 7, value: { installed: 9 } });
  await layer.runSync();
  await layer.runSync(true);
  expect(await states(layer)).toEqual(['CONFLICT', 'PENDING']);
  expect(server.applied).toHaveLength(0);
  const snapshotAt = (await layer.readVaultRecord('package', PROJECT_ID))?.issuedAt ?? '';
  await installCassettes(layer, 3, PROJECT_ID, { baseVersion: 7, snapshotAt });
  await layer.runSync();
  // A new entry for the same value replaces the refused ones.
  const errors = (await layer.listOperations()).map(({ lastError }) => lastError);
  expect(errors).toEqual(['OFFLINE_REPLACED', 'OFFLINE_REPLACED', null]);
  expect(server.applied.map(({ payload }) => payload)).toEqual([{ installed: 3 }]);
});

test('only the server’s own refusal revokes a project; parked operations are delivered once access returns', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  await tickCabinet(layer, true);
  await tickCabinet(layer, true, { code: 'GAS_STOPS' });
  const [, discarded] = await layer.listOperations();
  await layer.cancelOperation(discarded?.wire.operationId ?? '');

  server.injectFault(/projects\/[^/]+$/, refuse(404));
  await layer.runSync();
  expect(await states(layer)).toEqual(['PENDING', 'REJECTED']);
  server.injectFault(/projects\/[^/]+$/, refuse(404, 'NOT_FOUND'));
  await layer.runSync(true);
  expect((await layer.listOperations()).map(({ lastError }) => lastError)).toEqual([
    'OFFLINE_ACCESS_REVOKED',
    'OFFLINE_CANCELLED',
  ]);
  expect((await layer.readVaultRecord('package', PROJECT_ID))?.objects).toEqual([]);
  await expect(tickCabinet(layer, true, { cabinet: 'kvz2' })).rejects.toThrow('OFFLINE_ACCESS_REVOKED');

  await layer.prepareOfflinePackages(true);
  expect(layer.getPreparationState()).toMatchObject({ ready: 1, partial: 0, error: '' });
  await layer.runSync();
  expect((await layer.listOperations()).map(({ syncStatus, lastError }) => [syncStatus, lastError])).toEqual([
    ['SYNCED', null],
    ['REJECTED', 'OFFLINE_CANCELLED'],
  ]);
});

test('a project that is available again gets its data and operations back, except discarded ones', async () => {
  const server = createTestServer();
  const name = crypto.randomUUID();
  const first = openTestWindow(server, name).layer;
  await prepareDevice(first);
  await photograph(first);
  await tickCabinet(first, true);
  const discardedId = (await comment(first, 'a mistake'))?.wire.operationId ?? '';
  await first.cancelOperation(discardedId);
  const [, , discarded] = await first.listOperations();
  for (const refusal of [
    refuse(403, 'FORBIDDEN'),
    refuse(410, 'PROJECT_DELETED'),
    refuse(404, 'NOT_FOUND'),
  ]) {
    server.injectFault(new RegExp(`${PROJECT_ID}$`), refusal);
    await first.runSync(true);
    const [photo, tick, archived] = await first.listOperations();
    expect([photo?.blockedByDeletion, tick?.blockedByDeletion]).toMatchObject([
      { syncStatus: 'PENDING' },
      { syncStatus: 'PENDING' },
    ]);
    expect(archived).toEqual(discarded);
  }
  // The state in which an older build left the operation.
  const { syncStatus, lastError, retryCount, nextRetryAt } = discarded as QueuedOperation;
  await first.patchOperation(discardedId, {
    lastError: 'OFFLINE_ACCESS_REVOKED',
    blockedByDeletion: { syncStatus, lastError, retryCount, nextRetryAt },
  });

  const second = openTestWindow(server, name).layer;
  await second.openDeviceVault();
  expect((await second.listOperations())[2]).toEqual(discarded);
  const release = second.startSyncScheduler();
  await expect.poll(() => states(second)).toEqual(['SYNCED', 'SYNCED', 'REJECTED']);
  release();
  const countObjects = async () => (await first.readVaultRecord('package', PROJECT_ID))?.objects.length;
  await expect.poll(countObjects).toBe(server.cabinetIds.length);
});

test('an error in one project doesn’t block the delivery of another', async () => {
  const server = createTestServer();
  const otherProject = testId('farm');
  server.projectIds.add(otherProject);
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await layer.createDeviceVault(CREW);
  await installCassettes(layer, 1);
  await installCassettes(layer, 2, otherProject);
  server.injectFault(new RegExp(`${PROJECT_ID}$`), refuse(500));
  await layer.runSync();
  expect(layer.getSyncState()).toMatchObject({ error: 'SERVER_ERROR', lastSyncedCount: 1 });
  expect(await states(layer)).toEqual(['PENDING', 'SYNCED']);
});

test('an operation that makes its batch fail doesn’t block the others', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await layer.createDeviceVault(CREW);
  const [, bad] = [await comment(layer, 'first'), await comment(layer, 'bad'), await comment(layer, 'last')];
  const refuseBad = (carryOut: () => unknown) => {
    if (server.lastBody.includes(bad?.wire.operationId ?? '')) throw new ApiError(400, 'VALIDATION_ERROR');
    return carryOut();
  };
  server.injectFault(/batch$/, refuseBad, 10);
  await layer.runSync();
  expect(await states(layer)).toEqual(['SYNCED', 'RETRYABLE_ERROR', 'SYNCED']);
  expect(server.count(/batch$/)).toBe(4);
});

test.each<[name: string, answer: () => unknown]>([
  ['a captive portal’s page', () => JSON.parse('<!doctype html>')],
  ['an empty object', () => ({})],
])(
  '%s instead of the server’s answer neither refuses an operation nor locks the vault',
  async (_name, answer) => {
    for (const path of [/auth.me/, new RegExp(`${PROJECT_ID}$`), /batch$/, /upload$/]) {
      const server = createTestServer();
      const { layer } = openTestWindow(server, crypto.randomUUID());
      await prepareDevice(layer);
      await photograph(layer);
      await tickCabinet(layer, true);
      server.injectFault(path, answer, 2);
      await layer.runSync();
      const queue = await layer.listOperations();
      expect(
        queue.filter(({ syncStatus }) => syncStatus === 'REJECTED' || syncStatus === 'CONFLICT'),
      ).toEqual([]);
      expect(layer.isVaultOpen()).toBe(true);
      await layer.runSync(true);
      await layer.runSync(true);
      expect(await states(layer)).toEqual(['SYNCED', 'SYNCED']);
      expect(server.applied).toHaveLength(2);
    }
  },
);

test('a connection too weak for photos still delivers checklist items', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  await photograph(layer);
  await photograph(layer);
  await tickCabinet(layer, true);
  server.injectFault(/upload$/, refuse(0), 5);
  await layer.runSync();
  expect(await states(layer)).toEqual(['RETRYABLE_ERROR', 'PENDING', 'SYNCED']);
  expect(server.count(/upload$/)).toBe(1);
});

test('a photo whose image is lost is refused, blocks no other photo, and can be discarded', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  const lost = await photograph(layer);
  await photograph(layer);
  await layer.deletePhotoData(lost.wire.operationId);
  await layer.runSync();
  const [first, second] = await layer.listOperations();
  expect(first).toMatchObject({ syncStatus: 'REJECTED', lastError: 'PHOTO_LOCAL_MISSING' });
  expect(second).toMatchObject({ syncStatus: 'SYNCED' });
  await layer.cancelOperation(lost.wire.operationId);
  expect((await layer.listOperations())[0]?.lastError).toBe('OFFLINE_CANCELLED');
});

test('keeps a photo’s image until the server has confirmed its final storage', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  const { wire } = await photograph(layer);
  server.injectFault(/upload$/, (carryOut) => ({ ...(carryOut() as object), deliveryStatus: 'PENDING' }));
  await layer.runSync();
  expect((await layer.listOperations())[0]).toMatchObject({
    lastError: 'PHOTO_DRIVE_PENDING',
    retryCount: 1,
  });
  expect(await layer.readPhotoData(wire.operationId)).toBe(IMAGE);
  await expect(layer.cancelOperation(wire.operationId)).rejects.toThrow('PHOTO_CANCEL_RECONCILE');
  await layer.runSync(true);
  expect(await states(layer)).toEqual(['SYNCED']);
  expect(await layer.countPhotoBytes()).toBe(0);
  await expect(layer.readPhotoData(wire.operationId)).rejects.toThrow('PHOTO_LOCAL_MISSING');
});

test.each([
  ['before', 503],
  ['after', 422],
])(
  'a refused photo is discarded with its image if its removal was requested %s the refusal',
  async (_when, first) => {
    const server = createTestServer();
    const { layer } = openTestWindow(server, crypto.randomUUID());
    await prepareDevice(layer);
    const { wire } = await photograph(layer);
    server.injectFault(/upload$/, refuse(first, 'PHOTO_SCOPE_INVALID'));
    await layer.runSync();
    const photoId = wire.operationId;
    await layer.enqueueOperation(
      parseOperationWire({
        ...wire,
        operationId: crypto.randomUUID(),
        operationType: 'PHOTO_DELETE',
        dependsOn: [photoId],
        payload: { photoId },
      }),
    );
    server.injectFault(/upload$/, refuse(422, 'PHOTO_SCOPE_INVALID'));
    await layer.runSync(true);
    const ends = (await layer.listOperations()).map(({ lastError }) => lastError);
    expect(ends).toEqual(['OFFLINE_CANCELLED', 'OFFLINE_CANCELLED']);
    expect(await layer.countPhotoBytes()).toBe(0);
  },
);

test('an operation counts as delivered even if other members of its answer are null or malformed', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  const bare = { applied: true, appliedAt: null, resolution: null, photoId: null, deliveryStatus: null };
  server.injectFault(/batch$/, (carryOut) => {
    const { results } = carryOut() as { results: object[] };
    return { results: results.map((result) => ({ ...result, code: null, result: bare })) };
  });
  server.injectFault(/upload$/, () => ({ ...bare, photoId: photo.wire.operationId, resolution: 7 }));
  server.injectFault(/remove$/, () => bare);
  const plan = { id: testId('plan'), version: 1, signature: 's'.repeat(64), approvedAt: 'later' };
  await tickCabinet(layer, true);
  await layer.queueFieldOperation({
    ...{ projectId: PROJECT_ID, objectId: testId('one'), objectType: 'SpliceAssignment', baseVersion: 0 },
    ...{ operationType: 'SPLICE_START', payload: {}, plan },
  });
  const photo = await photograph(layer);
  const { operationId: photoId } = photo.wire;
  await layer.runSync();
  await layer.enqueueOperation(
    parseOperationWire({
      ...{ ...photo.wire, operationId: crypto.randomUUID(), dependsOn: [photoId] },
      ...{ operationType: 'PHOTO_DELETE', payload: { photoId } },
    }),
  );
  await layer.runSync();
  expect(await states(layer)).toEqual(['SYNCED', 'SYNCED', 'SYNCED', 'SYNCED']);
  expect(await layer.countPhotoBytes()).toBe(0);
  await layer.refreshPackage(PROJECT_ID);
  expect(await layer.purgeSyncedOperations()).toBe(4);
});

test('stores a package that takes longer than the request timeout, as long as parts of it keep arriving', async () => {
  const server = createTestServer();
  const { clock, letPass } = createTestClock();
  const { apiFetch } = createServerClient({
    origin: '',
    events: new EventTarget(),
    fetch: async (input, init) => {
      const answer = await server.apiFetch(String(input).replace('/api', ''), { method: init?.method });
      return arriveInParts(JSON.stringify(answer), init?.signal, () => letPass(8_000));
    },
  });
  const { layer } = openTestWindow(server, crypto.randomUUID(), {
    clock,
    server: { apiFetch, setCsrfToken: () => {} },
  });
  await layer.createDeviceVault(CREW);
  expect((await layer.refreshPackage(PROJECT_ID)).objects).toHaveLength(2);
});

test('a rate limit from the server stops all requests of the offline layer', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  await tickCabinet(layer, true);
  server.injectFault(/batch$/, refuse(429, undefined, 40_000));
  await layer.runSync();
  const count = server.requests.length;
  await layer.runSync(true);
  await layer.prepareOfflinePackages(true);
  await expect(layer.refreshPackage(PROJECT_ID)).rejects.toThrow('RATE_LIMITED');
  expect(server.requests).toHaveLength(count);
  expect(layer.getRateLimitUntil() - Date.now()).toBeGreaterThan(39_000);
  expect(layer.getSyncState().error).toBe('RATE_LIMITED');
});

test('an operation discarded in flight counts as delivered only if the server has applied it', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  const cancel = async (operation?: QueuedOperation) =>
    await layer.cancelOperation(operation?.wire.operationId ?? '');
  const [applied, refused] = [await comment(layer, 'applied'), await comment(layer, 'refused')];
  server.injectFault(/batch$/, async (carryOut) => {
    const { results } = carryOut() as { results: object[] };
    await Promise.all([cancel(applied), cancel(refused)]);
    return { results: [results[0], { operationId: refused?.wire.operationId, status: 500 }] };
  });
  await layer.runSync();
  const queue = await layer.listOperations();
  expect(queue.map(({ syncStatus, lastError }) => [syncStatus, lastError])).toEqual([
    ['SYNCED', null],
    ['REJECTED', 'OFFLINE_CANCELLED'],
  ]);
});

test('discarding the completion of a splice also discards its start, unless that has been delivered', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  const step = async (name: string, operationType: 'SPLICE_START' | 'SPLICE_COMPLETE') =>
    await layer.queueFieldOperation({
      ...{ projectId: PROJECT_ID, objectId: testId(name), objectType: 'SpliceAssignment', baseVersion: 0 },
      ...{ operationType, payload: operationType === 'SPLICE_START' ? {} : { completed: true } },
      plan: { id: testId('plan'), version: 1, signature: 's'.repeat(64) },
    });
  await step('one', 'SPLICE_START');
  await layer.runSync();
  await step('two', 'SPLICE_START');
  for (const name of ['one', 'two']) {
    const completion = await step(name, 'SPLICE_COMPLETE');
    await layer.cancelOperation(completion?.wire.operationId ?? '');
  }
  expect(await states(layer)).toEqual(['SYNCED', 'REJECTED', 'REJECTED', 'REJECTED']);
});

test('a write discarded in flight doesn’t conflict with a new write based on fresh data', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  const mistake = await installCassettes(layer, 1);
  server.injectFault(/batch$/, async (carryOut) => {
    const answer = carryOut();
    await layer.cancelOperation(mistake?.wire.operationId ?? '');
    const { issuedAt: snapshotAt } = await layer.refreshPackage(PROJECT_ID);
    await installCassettes(layer, 2, PROJECT_ID, { baseVersion: 1, snapshotAt });
    return answer;
  });
  await layer.runSync();
  expect(await states(layer)).toEqual(['SYNCED', 'SYNCED']);
});

test('a correction after a lost answer doesn’t overwrite another user’s later change', async () => {
  const server = createTestServer();
  const { layer, device } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  await installCassettes(layer, 1);
  server.injectFault(/batch$/, loseAnswer);
  await layer.runSync();
  const colleagues = { version: 2, value: { installed: 3 } };
  server.items.set(`${testId('kvz1')}|KVZ_CASSETTES`, colleagues);
  const { issuedAt: snapshotAt } = await layer.refreshPackage(PROJECT_ID);
  await installCassettes(layer, 2, PROJECT_ID, { baseVersion: 2, snapshotAt });
  device.clockShift = 60_000;
  await layer.runSync();
  expect(await states(layer)).toEqual(['SYNCED', 'CONFLICT']);
  expect(server.items.get(`${testId('kvz1')}|KVZ_CASSETTES`)).toEqual(colleagues);
});

test('an answer that arrives late doesn’t make the next write overwrite another user’s change', async () => {
  const server = createTestServer();
  const name = crypto.randomUUID();
  const [sleeper, waker] = [openTestWindow(server, name), openTestWindow(server, name)];
  await prepareDevice(sleeper.layer);
  await waker.layer.openDeviceVault();
  const mistake = await installCassettes(sleeper.layer, 1);
  server.injectFault(/batch$/, async (carryOut) => {
    const answer = carryOut();
    const { layer, device } = waker;
    await layer.cancelOperation(mistake?.wire.operationId ?? '');
    const { issuedAt: snapshotAt } = await layer.refreshPackage(PROJECT_ID);
    await photograph(layer);
    await installCassettes(layer, 2, PROJECT_ID, { baseVersion: 1, snapshotAt });
    device.clockShift = 60_000;
    server.injectFault(/upload$/, refuse(429));
    await layer.runSync();
    return answer;
  });
  await sleeper.layer.runSync();
  expect(await states(sleeper.layer)).toEqual(['SYNCED', 'RETRYABLE_ERROR', 'PENDING']);

  const colleagues = { version: 2, value: { installed: 3 } };
  server.items.set(`${testId('kvz1')}|KVZ_CASSETTES`, colleagues);
  await sleeper.layer.runSync();
  expect(await states(sleeper.layer)).toEqual(['SYNCED', 'RETRYABLE_ERROR', 'CONFLICT']);
  expect(server.items.get(`${testId('kvz1')}|KVZ_CASSETTES`)).toEqual(colleagues);
});

test('an operation discarded while its refused batch is resent one by one isn’t sent', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  const [, discarded] = [await comment(layer, 'first'), await comment(layer, 'discarded')];
  server.injectFault(/batch$/, refuse(400));
  server.injectFault(/batch$/, async (carryOut) => {
    await layer.cancelOperation(discarded?.wire.operationId ?? '');
    return carryOut();
  });
  await layer.runSync();
  expect(server.applied).toHaveLength(1);
  expect(await states(layer)).toEqual(['SYNCED', 'REJECTED']);
});

test('a manual retry doesn’t revive an operation that is discarded while the retry is prepared', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  const { wire } = await photograph(layer);
  server.injectFault(/upload$/, refuse(422, 'PHOTO_SCOPE_INVALID'));
  await layer.runSync();
  server.injectFault(new RegExp(`${PROJECT_ID}$`), async (carryOut) => {
    await layer.cancelOperation(wire.operationId);
    return carryOut();
  });
  await layer.retryQueuedOperation(wire.operationId, PROJECT_ID);
  expect((await layer.listOperations())[0]?.lastError).toBe('OFFLINE_CANCELLED');
});

test('a photo whose answer was lost can’t be discarded, not even after a manual retry', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  const { wire } = await photograph(layer);
  server.injectFault(/upload$/, loseAnswer);
  await layer.runSync();
  await layer.retryQueuedOperation(wire.operationId, PROJECT_ID);
  expect(await states(layer)).toEqual(['PENDING']);
  await expect(layer.cancelOperation(wire.operationId)).rejects.toThrow('PHOTO_CANCEL_RECONCILE');
});

test('operations on a splice still name it after its plan was replaced, and a retried photo moves to the closure', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  const [closureId, assignmentId, planId] = [testId('M1'), testId('pair'), testId('plan')];
  const assignment = testAssignment('pair', {
    sourceCable: 'HK 1',
    sourceTube: 3,
    targetCable: 'VK 2',
    targetTube: 5,
  });
  const closure = testObject('M1', { kind: 'Muffe', assignments: [assignment] });
  await layer.storePackage(testPackage([[closure, {}]]));

  const write = {
    projectId: PROJECT_ID,
    baseVersion: 0,
    plan: { id: planId, version: 1, signature: 's'.repeat(64) },
  };
  const ofClosure = { ...write, objectId: closureId, objectType: 'Muffe' } as const;
  await layer.queueFieldOperation({
    ...write,
    objectId: assignmentId,
    objectType: 'SpliceAssignment',
    operationType: 'SPLICE_COMPLETE',
    payload: { completed: true },
  });
  await layer.queueFieldOperation({
    ...ofClosure,
    operationType: 'COMMENT',
    payload: { text: 'Nass', assignmentId },
  });
  const photo = await photograph(layer, {
    objectId: closureId,
    objectType: 'Muffe',
    work: { taskId: assignmentId, scope: { type: 'SPLICE', assignmentId, planId }, comment: 'Deckel' },
  });
  await layer.queueFieldOperation({ ...ofClosure, operationType: 'COMMENT', payload: { text: 'Zu' } });
  await layer.storePackage(testPackage([[testObject('M1', { kind: 'Muffe' }), {}]]));

  const pair = 'HK 1 · HK-Bd 3 → VK 2 · Bd 5';
  const splice = { objectId: closureId, pair };
  const kept = (await layer.listOperations()).map((operation) => operation.splice);
  expect(kept).toEqual([splice, splice, splice, undefined]);

  server.injectFault(/upload$/, refuse(409, 'PHOTO_WORK_CHANGED'));
  await layer.runSync();
  server.injectFault(/upload$/, loseAnswer);
  await layer.retryQueuedOperation(photo.wire.operationId, PROJECT_ID);
  await layer.runSync(true);
  await layer.runSync(true);
  expect(await states(layer)).toEqual(['SYNCED', 'SYNCED', 'REJECTED', 'SYNCED', 'SYNCED']);
  const sentAnew = (await layer.listOperations()).at(-1);
  const arrived = server.applied.filter(({ operationType }) => operationType === 'PHOTO_UPLOAD');
  const payload = {
    ...photo.wire.payload,
    scope: { type: 'GENERAL' },
    taskId: closureId,
    comment: `${pair}: Deckel`,
  };
  expect(arrived).toEqual([{ ...photo.wire, operationId: sentAnew?.wire.operationId, payload }]);
  expect(sentAnew?.wire.operationId).not.toBe(photo.wire.operationId);
  expect(await layer.countPhotoBytes()).toBe(0);
});

test('a new write doesn’t depend on an operation that is refused while the write is being queued', async () => {
  const server = createTestServer();
  // Without a channel every step reads the store again.
  const { layer } = openTestWindow(server, crypto.randomUUID(), { channel: undefined });
  await prepareDevice(layer);
  const first = await installCassettes(layer, 1);
  if (!first) throw new Error('Nothing was queued');
  const { wire, localSequence } = first;
  const refused = { ...first, syncStatus: 'CONFLICT' } as const;
  const record = await layer.encryptRecord('operation', wire.operationId, refused, 2, localSequence);

  const { get } = IDBObjectStore.prototype;
  let packageReads = 0;
  IDBObjectStore.prototype.get = function (key) {
    const request = get.call(this, key);
    packageReads += Number(String(key).startsWith('package|'));
    // The second read is the last one before the entry is stored.
    if (packageReads === 2) {
      IDBObjectStore.prototype.get = get;
      this.transaction.db.transaction('records', 'readwrite').objectStore('records').put(record);
    }
    return request;
  };
  expect((await installCassettes(layer, 2))?.wire).toMatchObject({ dependsOn: [], baseVersion: 0 });
  expect(packageReads).toBe(2);
});

test('a replay resends stale checklist items, except those discarded in the meantime', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  const ids = await prepareStaleItems(layer, ['ENCLOSURE', 'CABLE']);
  const takeFirst = async () => {
    await layer.cancelOperation(ids[1] ?? '');
    return { applied: true, status: 'SYNCED' };
  };
  server.injectFault(/replay$/, takeFirst, 2);
  expect(await layer.replayStaleChecklists(PROJECT_ID)).toEqual({ acknowledged: ids.slice(0, 1) });
  expect(server.count(/replay$/)).toBe(1);
});

test('an item whose replay fails doesn’t prevent the replay of the next one', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareStaleItems(layer, ['ENCLOSURE', 'CABLE']);
  server.injectFault(/replay$/, refuse(500));
  server.injectFault(/replay$/, () => ({ applied: true, status: 'SYNCED' }));
  await expect(layer.replayStaleChecklists(PROJECT_ID)).rejects.toMatchObject({ status: 500 });
  expect(await states(layer)).toEqual(['CONFLICT', 'SYNCED']);
});

test.each([0, 500])(
  'a replay that always fails with status %s keeps no other entry from delivery',
  async (status) => {
    const { server, layer } = await openRefused();
    server.injectFault(/replay$/, refuse(status), 9);
    await expect(layer.replayStaleChecklists(PROJECT_ID)).rejects.toMatchObject({ status });
    await tickCabinet(layer, true);
    await layer.runSync();
    expect(await states(layer)).toEqual(['CONFLICT', 'SYNCED']);
  },
);

test('a refused entry is confirmed once the server has all its values and those of dependent entries', async () => {
  const { server, layer, enter, showCable } = await openCable();
  const refused = await enter('A', { cableDrumId: testId('drum') });
  await enter('A', { marker: 7, cableDrumId: testId('drum') });
  await layer.patchOperation(refused, stale);

  for (const [marker, cableDrumId, expected] of [
    [7, null, ['CONFLICT', 'PENDING']],
    [6, testId('drum'), ['CONFLICT', 'PENDING']],
    [7, testId('drum'), ['SYNCED', 'SYNCED']],
  ] as const) {
    showCable({ A: marker, cableDrumId });
    await layer.replayStaleChecklists(PROJECT_ID);
    expect(await states(layer)).toEqual(expected);
  }
  expect(server.applied).toEqual([]);
  // The server never received the confirmed entries, so no later entry may depend on them, not even one from a
  // screen that still shows the old data.
  await enter('A', { marker: 8 });
  expect((await layer.listOperations()).at(-1)?.wire.dependsOn).toEqual([]);
});

test('refused entries aren’t confirmed while an undelivered entry would still overwrite their values', async () => {
  const { layer, enter, showCable } = await openCable();
  const refused = await enter('A', { marker: 7 });
  await enter('B', { marker: 9, cableDrumId: testId('other') });
  await enter('A', { marker: 7, cableDrumId: testId('drum') });
  await layer.patchOperation(refused, stale);
  showCable({ A: 7, cableDrumId: testId('drum') });
  await layer.replayStaleChecklists(PROJECT_ID);
  expect(await states(layer)).toEqual(['CONFLICT', 'PENDING', 'PENDING']);
});

test('refused entries that only depend on each other are confirmed together', async () => {
  const { layer, enter, showCable } = await openCable();
  const refused = [await enter('A', { marker: 7 }), await enter('B', { marker: 9, cableDrumId: null })];
  await enter('A', { marker: 7, cableDrumId: testId('drum') });
  await layer.patchOperations(refused.map((id) => ({ id, patch: stale })));
  showCable({ A: 7, B: 9, cableDrumId: testId('drum') });
  await layer.replayStaleChecklists(PROJECT_ID);
  expect(await states(layer)).toEqual(['SYNCED', 'SYNCED', 'SYNCED']);
});

test.each(['drum first', 'marker first'])(
  'a drum chosen at one end of a cable replaces a refused choice at the other end: %s',
  async (order) => {
    const { layer, enter } = await openCable();
    const refused = await enter('A', { marker: 7, cableDrumId: testId('drum') });
    await layer.patchOperation(refused, stale);
    const enterAgain = [() => enter('B', { cableDrumId: testId('other') }), () => enter('A', { marker: 8 })];
    if (order === 'marker first') enterAgain.reverse();
    await enterAgain[0]?.();
    expect(await states(layer)).toEqual(['CONFLICT', 'PENDING']);
    await enterAgain[1]?.();
    expect(await states(layer)).toEqual(['REJECTED', 'PENDING', 'PENDING']);
  },
);

test('a replay requested during an upload refreshes the package immediately and runs before the next photo', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  const queued = await layer.queueFieldOperation({
    ...{ projectId: PROJECT_ID, objectId: testId('muffe'), objectType: 'Muffe', baseVersion: 0 },
    ...{ operationType: 'MUFFE_CHECKLIST', payload: { code: 'CABLE', completed: true } },
  });
  await layer.patchOperation(queued?.wire.operationId ?? '', stale);
  await photograph(layer);
  await photograph(layer);
  server.injectFault(/replay$/, () => ({ applied: true, status: 'SYNCED' }));
  server.injectFault(/upload$/, async (carryOut) => {
    const count = server.count(/package/);
    expect(await layer.replayStaleChecklists(PROJECT_ID)).toEqual({ acknowledged: [] });
    expect(server.count(/package/)).toBe(count + 1);
    return carryOut();
  });
  await layer.runSync();
  expect(server.requests.map((request) => /upload|replay/.exec(request)?.[0]).filter(Boolean)).toEqual([
    'upload',
    'replay',
    'upload',
  ]);
  expect(await states(layer)).toEqual(['SYNCED', 'SYNCED', 'SYNCED']);
});

test.each([403, 404, 500])(
  'a replay that fails with status %s during a run neither takes the project away nor stops its delivery',
  async (status) => {
    const server = createTestServer();
    const { layer } = openTestWindow(server, crypto.randomUUID());
    await prepareStaleItems(layer, ['CABLE']);
    await photograph(layer);
    await photograph(layer);
    server.injectFault(/replay$/, refuse(status, 'REFUSED'), 9);
    server.injectFault(/upload$/, async (carryOut) => {
      await layer.replayStaleChecklists(PROJECT_ID);
      return carryOut();
    });
    await layer.runSync();
    expect(await states(layer)).toEqual(['CONFLICT', 'SYNCED', 'SYNCED']);
    expect((await layer.readVaultRecord('package', PROJECT_ID))?.objects).toHaveLength(2);
  },
);

test('after a replay, the next change is based on the server’s version even if the device’s clock is ahead', async () => {
  const { server, layer, enter } = await openRefused({ clockShift: 3_600_000 });
  server.injectFault(/replay$/, () => ({ applied: true, status: 'SYNCED' }));
  await layer.replayStaleChecklists(PROJECT_ID);
  expect((await enter(false, 6))?.wire).toMatchObject({ baseVersion: 6, dependsOn: [] });
});

test('a copy from before a replay that arrives after it doesn’t bring the old value back', async () => {
  const { server, layer } = await openRefused();
  let arrive = () => {};
  const arrival = new Promise<void>((resolve) => {
    arrive = resolve;
  });
  let refresh: Promise<unknown> | undefined;
  server.injectFault(/replay$/, async () => {
    server.injectFault(/package$/, async (carryOut) => {
      const copy = carryOut();
      await arrival;
      return copy;
    });
    const count = server.count(/package$/);
    refresh = layer.refreshPackage(PROJECT_ID);
    await expect.poll(() => server.count(/package$/)).toBe(count + 1);
    server.injectFault(/package$/, refuse(503));
    return { applied: true, status: 'SYNCED' };
  });
  await expect(layer.replayStaleChecklists(PROJECT_ID)).rejects.toMatchObject({ status: 503 });
  arrive();
  await refresh;
  const stored = await layer.readVaultRecord('package', PROJECT_ID);
  expect(stored && selectPackageOperations(stored, await layer.listOperations())).toHaveLength(1);
});

test('while a photo uploads, any window can discard the other photos, but not that one', async () => {
  const server = createTestServer();
  const name = crypto.randomUUID();
  const [layer, other] = [openTestWindow(server, name).layer, openTestWindow(server, name).layer];
  await prepareDevice(layer);
  await other.openDeviceVault();
  const [sent, waiting, last] = [await photograph(layer), await photograph(layer), await photograph(layer)];
  server.injectFault(/upload$/, async (carryOut) => {
    for (const window of [layer, other]) {
      await expect(window.cancelOperation(sent.wire.operationId)).rejects.toThrow('PHOTO_CANCEL_RECONCILE');
    }
    await layer.cancelOperation(waiting.wire.operationId);
    await other.cancelOperation(last.wire.operationId);
    return carryOut();
  });
  await layer.runSync();
  expect(await states(layer)).toEqual(['SYNCED', 'REJECTED', 'REJECTED']);
  expect(server.applied).toHaveLength(1);
  expect(await layer.countPhotoBytes()).toBe(0);
});

test('a reloaded page continues the interrupted delivery, and downloads the data that caused a conflict', async () => {
  const server = createTestServer();
  const name = crypto.randomUUID();
  const first = openInFrame(server, name);
  await prepareDevice(first.layer);
  await tickCabinet(first.layer, true);
  const item = `${testId('kvz1')}|KVZ_CHECKLIST|PIPES`;
  server.items.set(item, { version: 7, value: { completed: false } });
  server.injectFault(/package/, () => new Promise(() => {}));
  void first.layer.runSync();
  await expect.poll(() => server.count(/package/)).toBe(2);

  const next = openTestWindow(server, name).layer;
  await next.openDeviceVault();
  await comment(next, 'entered meanwhile');
  await next.runSync();
  expect(await states(next)).toEqual(['CONFLICT', 'PENDING']);
  first.close();
  await next.runSync();
  expect(await states(next)).toEqual(['CONFLICT', 'SYNCED']);
  const stored = await next.readVaultRecord('package', PROJECT_ID);
  expect(stored?.snapshots[0]?.data.checklist?.[0]).toMatchObject({ version: 7, completed: false });
  const count = server.requests.length;
  await next.runSync();
  expect(server.requests).toHaveLength(count);
});

test('without Web Locks, the lease of a closed window expires after 30 seconds', async () => {
  const name = crypto.randomUUID();
  const server = createTestServer();
  const closed = openTestWindow(server, name, { locks: undefined }).layer;
  await prepareDevice(closed);
  void closed.withSyncLease(() => new Promise(() => {}));
  const { layer, device } = openTestWindow(server, name);
  await layer.openDeviceVault();
  await expect(layer.withSyncLease(async () => {})).rejects.toThrow('OFFLINE_SYNC_BUSY');
  device.clockShift = 31_000;
  await layer.withSyncLease(async () => {});
});

test('a suspended window that has lost its lease stops sending, but stores the confirmations it received', async () => {
  const server = createTestServer();
  const name = crypto.randomUUID();
  const [sleeper, waker] = [openTestWindow(server, name), openTestWindow(server, name)];
  await prepareDevice(sleeper.layer);
  await waker.layer.openDeviceVault();
  await photograph(sleeper.layer);
  await comment(sleeper.layer, 'behind the photo');
  server.injectFault(/upload$/, async (carryOut) => {
    const answer = carryOut();
    waker.device.clockShift = 60_000;
    server.injectFault(/batch$/, refuse(500), 2);
    await waker.layer.runSync();
    return answer;
  });
  await sleeper.layer.runSync();
  expect(server.count(/batch$/)).toBe(1);
  expect(await states(sleeper.layer)).toEqual(['SYNCED', 'RETRYABLE_ERROR']);
  expect(sleeper.layer.getSyncState()).toMatchObject({ syncing: false, error: null });
});

test('setting the device’s clock back by a day blocks neither retries nor the lease', async () => {
  const server = createTestServer();
  const { layer, device } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  device.clockShift = 86_400_000;
  await comment(layer, 'from tomorrow');
  server.injectFault(/batch$/, refuse(503));
  await layer.runSync();
  // A window that was closed while it held the lease.
  const closed = layer.withSyncLease(() => new Promise(() => {}));
  await expect(layer.withSyncLease(async () => {})).rejects.toThrow('OFFLINE_SYNC_BUSY');
  device.clockShift = 0;
  await layer.runSync();
  expect(await states(layer)).toEqual(['SYNCED']);
  void closed;
});

test('the operations of a deleted project are parked, and delivered once the project is restored', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  await tickCabinet(layer, true);
  server.injectFault(/batch$/, refuse(410, 'PROJECT_DELETED'));
  await layer.runSync();
  expect((await layer.listOperations())[0]).toMatchObject({
    syncStatus: 'CONFLICT',
    lastError: 'PROJECT_DELETED',
    blockedByDeletion: { syncStatus: 'PENDING', lastError: null },
  });
  await expect(tickCabinet(layer, false)).rejects.toThrow('PROJECT_DELETED');
  await layer.runSync();
  expect(await states(layer)).toEqual(['SYNCED']);
  expect((await layer.readVaultRecord('package', PROJECT_ID))?.deleted).toBeFalsy();
});

test('reports undelivered work to the office once each time that a project is deleted or restored', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  await photograph(layer);
  const reports = () => server.count(/offline\/blocked$/);
  await layer.markProjectDeleted(PROJECT_ID);
  await expect.poll(reports).toBe(1);
  await layer.restoreDeletedProject(PROJECT_ID);
  await expect.poll(reports).toBe(2);
  await layer.markProjectDeleted(PROJECT_ID);
  await expect.poll(reports).toBe(3);
  expect(JSON.parse(server.lastBody)).toMatchObject({ pendingCount: 1, photoCount: 1 });

  await layer.markProjectDeleted(PROJECT_ID);
  await layer.reportBlockedDevice(PROJECT_ID);
  expect(reports()).toBe(4);
});

test('a photo in flight when its project was deleted can’t be discarded, since it may be on the server', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  const { wire } = await photograph(layer);
  await layer.patchOperation(wire.operationId, { syncStatus: 'SYNCING' });
  await layer.markProjectDeleted(PROJECT_ID);
  await layer.restoreDeletedProject(PROJECT_ID);
  expect(await states(layer)).toEqual(['PENDING']);
  await expect(layer.cancelOperation(wire.operationId)).rejects.toThrow('PHOTO_CANCEL_RECONCILE');
});

test('a photo that was never sent can be discarded while its project is deleted', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  const { wire } = await photograph(layer);
  await layer.markProjectDeleted(PROJECT_ID);
  await layer.cancelOperation(wire.operationId);
  await layer.restoreDeletedProject(PROJECT_ID);
  expect((await layer.listOperations())[0]?.lastError).toBe('OFFLINE_CANCELLED');
  expect(await layer.countPhotoBytes()).toBe(0);
});

test('signing out in one window locks the vault in all windows, and undelivered work waits for its user', async () => {
  const server = createTestServer();
  const name = crypto.randomUUID();
  const [first, second] = [openTestWindow(server, name).layer, openTestWindow(server, name).layer];
  await prepareDevice(first);
  await photograph(first);
  server.injectFault(/upload$/, async () => {
    await second.logoutDevice(CREW.id);
    server.user = OTHER_CREW;
    await second.switchDeviceSession(OTHER_CREW.id);
    await second.createDeviceVault(OTHER_CREW);
    throw new ApiError(403, 'OFFLINE_ACCOUNT_MISMATCH');
  });
  await first.runSync();
  expect(first.getVaultUserId()).toBe('');
  expect(await second.listOperations()).toEqual([]);
  await second.runSync(true);
  expect(server.applied).toEqual([]);

  server.user = CREW;
  await expect(first.openDeviceVault(CREW)).rejects.toThrow('OFFLINE_LOGIN_REQUIRED');
  await first.clearDeviceLogout(CREW.id);
  await first.openDeviceVault(CREW);
  expect(second.getVaultUserId()).toBe('');
  await first.runSync(true);
  expect(server.applied.map(({ userId }) => userId)).toEqual([CREW.id]);
});

test('a sync run of the previous user neither shows the next user an error nor loses their manual request', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  await photograph(layer);
  server.injectFault(/upload$/, async (carryOut) => {
    layer.lockVault();
    server.user = OTHER_CREW;
    await layer.createDeviceVault(OTHER_CREW);
    const next = await comment(layer, 'of the next user');
    await layer.patchOperation(next?.wire.operationId ?? '', { retryCount: 5 });
    await layer.runSync(true);
    return carryOut();
  });
  await layer.runSync();
  expect(layer.getSyncState()).toMatchObject({ syncing: false, error: null });
  await layer.runSync();
  expect(await states(layer)).toEqual(['SYNCED']);
});

test('each refused run leads to a session check, but two refused runs pause the automatic ones', async () => {
  const server = createTestServer();
  let passed = 0;
  const { layer } = openTestWindow(server, crypto.randomUUID(), {
    clock: { now: Date.now, monotonic: () => passed, startTimer: () => () => {} },
  });
  await prepareDevice(layer);
  await tickCabinet(layer, true);
  let checks = 0;
  layer.events.addEventListener('nrv:session-change', () => {
    checks += 1;
  });
  const run = async (isForced = false) => {
    await layer.openDeviceVault();
    await layer.runSync(isForced);
    return checks;
  };
  // A gateway's refusal has no code of the service.
  server.injectFault(/auth.me/, refuse(401), 5);
  expect([await run(), await run(), await run(), await run(true)]).toEqual([1, 2, 2, 3]);
  // A new sign-in ends the pause.
  layer.events.dispatchEvent(new Event('nrv:work-cache-cleared'));
  expect([await run(), await run(), await run()]).toEqual([4, 5, 5]);
  passed = 30_000;
  expect(await run()).toBe(5);
  expect(await states(layer)).toEqual(['SYNCED']);
});

test('an operation given up during an outage is retried when the vault is opened again', async () => {
  const server = createTestServer();
  const name = crypto.randomUUID();
  const { layer } = openTestWindow(server, name);
  await prepareDevice(layer);
  await comment(layer, 'patient');
  server.injectFault(/batch$/, refuse(503), 6);
  for (let count = 0; count < 6; count += 1) await layer.runSync(true);
  expect((await layer.listOperations())[0]).toMatchObject({ syncStatus: 'RETRYABLE_ERROR', retryCount: 6 });
  await layer.runSync();
  expect(server.count(/batch$/)).toBe(6);

  const next = openTestWindow(server, name).layer;
  await next.openDeviceVault();
  const release = next.startSyncScheduler();
  await expect.poll(() => states(next)).toEqual(['SYNCED']);
  release();
});

const stale = { syncStatus: 'CONFLICT', lastError: 'STALE_WRITE' } as const;

/** Queues checklist items of a closure as if the server had refused them as stale. Returns their ids. */
async function prepareStaleItems(layer: OfflineLayer, codes: readonly string[]): Promise<string[]> {
  await prepareDevice(layer);
  const ids: string[] = [];
  for (const code of codes) {
    const queued = await layer.queueFieldOperation({
      ...{ projectId: PROJECT_ID, objectId: testId('muffe'), objectType: 'Muffe', baseVersion: 0 },
      ...{ operationType: 'MUFFE_CHECKLIST', payload: { code, completed: true } },
    });
    ids.push(queued?.wire.operationId ?? '');
  }
  await layer.patchOperations(ids.map((id) => ({ id, patch: stale })));
  return ids;
}

/** Opens a window whose package contains a cable. The markers at its ends A and B are 5 m at first. */
async function openCable() {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  let cable = testCable('cable');
  const showCable = (shown: { A?: number; B?: number; cableDrumId: string | null }) => {
    const ends = (['A', 'B'] as const).map((side) => ({
      id: testId(side),
      side,
      marker: shown[side] ?? 5,
      version: 3,
    }));
    cable = testCable('cable', { cableDrumId: shown.cableDrumId, ends });
  };
  const withCable = (carryOut: () => unknown) => ({ ...Object(carryOut()), cables: [cable] });
  server.injectFault(/offline.package/, withCable, Number.POSITIVE_INFINITY);
  showCable({ cableDrumId: null });
  await prepareDevice(layer);
  const snapshotAt = (await layer.readVaultRecord('package', PROJECT_ID))?.issuedAt ?? '';
  const enter = async (side: 'A' | 'B', payload: FieldOperationRequest['payload']) => {
    const queued = await layer.queueFieldOperation({
      ...{ projectId: PROJECT_ID, objectId: testId(side), objectType: 'CableEnd', payload },
      ...{ operationType: 'CABLE_MARKER', baseVersion: 3, snapshotAt },
    });
    return queued?.wire.operationId ?? '';
  };
  return { server, layer, enter, showCable };
}

/** A device on which a closure's checklist item was refused as stale. */
async function openRefused({ clockShift = 0 } = {}) {
  const server = createTestServer();
  const { layer, device } = openTestWindow(server, crypto.randomUUID());
  device.clockShift = clockShift;
  await prepareDevice(layer);
  const enter = async (completed: boolean, baseVersion: number) =>
    await layer.queueFieldOperation({
      ...{ projectId: PROJECT_ID, objectId: testId('muffe'), objectType: 'Muffe', baseVersion },
      ...{ operationType: 'MUFFE_CHECKLIST', payload: { code: 'CABLE', completed } },
      snapshotAt: (await layer.readVaultRecord('package', PROJECT_ID))?.issuedAt ?? '',
    });
  const refused = await enter(true, 3);
  await layer.patchOperation(refused?.wire.operationId ?? '', stale);
  return { server, layer, enter };
}

/** A clock whose timers run out only when the test lets time pass. */
function createTestClock() {
  const timers = new Set<{ readonly at: number; readonly action: () => void }>();
  let passed = 0;
  const clock: OfflineWindow['clock'] = {
    now: Date.now,
    monotonic: () => performance.now(),
    startTimer: (milliseconds, action) => {
      const timer = { at: passed + milliseconds, action };
      timers.add(timer);
      return () => timers.delete(timer);
    },
  };
  function letPass(milliseconds: number) {
    passed += milliseconds;
    for (const timer of timers) {
      if (timer.at <= passed && timers.delete(timer)) timer.action();
    }
  }
  return { clock, letPass };
}

function arriveInParts(text: string, signal: AbortSignal | null | undefined, wait: () => void): Response {
  const parts = [text.slice(0, 10), text.slice(10, 20), text.slice(20)];
  const body = new ReadableStream<Uint8Array>({
    async pull(controller) {
      // The client has to receive the previous part first.
      await new Promise((resolve) => setTimeout(resolve));
      wait();
      if (signal?.aborted) return controller.error(signal.reason);
      const part = parts.shift();
      if (part === undefined) controller.close();
      else controller.enqueue(new TextEncoder().encode(part));
    },
  });
  return new Response(body);
}

/** A window whose Web Locks are released when it is closed, like those of a page. */
function openInFrame(server: TestServer, name: string) {
  const frame = document.body.appendChild(document.createElement('iframe'));
  const { layer } = openTestWindow(server, name, { locks: frame.contentWindow?.navigator.locks });
  return { layer, close: () => frame.remove() };
}

const IMAGE = btoa('a photo');

interface PhotographedWork {
  readonly objectId: string;
  readonly objectType: 'Kvz' | 'Muffe';
  readonly work: Pick<PhotoMetadata, 'taskId' | 'scope' | 'comment'>;
}
const wholeCabinet: PhotographedWork = {
  objectId: testId('kvz1'),
  objectType: 'Kvz',
  work: { taskId: testId('kvz1'), scope: { type: 'GENERAL' }, comment: '' },
};

async function photograph(
  layer: OfflineLayer,
  { objectId, objectType, work }: PhotographedWork = wholeCabinet,
): Promise<QueuedOperation> {
  const wire = parseOperationWire({
    schemaVersion: 1,
    operationId: crypto.randomUUID(),
    userId: layer.getVaultUserId(),
    projectId: PROJECT_ID,
    objectId,
    objectType,
    operationType: 'PHOTO_UPLOAD',
    baseVersion: 0,
    createdAt: new Date().toISOString(),
    payload: {
      ...work,
      capturedAt: null,
      timeSource: 'GALLERY',
      gps: null,
      mime: 'image/jpeg',
      byteSize: atob(IMAGE).length,
      width: 10,
      height: 10,
      sha256: '0'.repeat(64),
      watermarkVersion: 0,
    },
  });
  return await layer.enqueueWithLease({ wire, attachment: { data: IMAGE, thumb: IMAGE } });
}

async function installCassettes(
  layer: OfflineLayer,
  installed: number,
  projectId = PROJECT_ID,
  shown: Partial<FieldOperationRequest> = {},
) {
  return await layer.queueFieldOperation({
    projectId,
    objectId: testId('kvz1'),
    objectType: 'Kvz',
    operationType: 'KVZ_CASSETTES',
    payload: { installed },
    baseVersion: 0,
    ...shown,
  });
}

async function comment(layer: OfflineLayer, text: string) {
  return await layer.queueFieldOperation({
    projectId: PROJECT_ID,
    objectId: testId('kvz1'),
    objectType: 'Kvz',
    operationType: 'COMMENT',
    payload: { text },
    baseVersion: 0,
  });
}

async function states(layer: OfflineLayer): Promise<QueuedOperation['syncStatus'][]> {
  return (await layer.listOperations()).map(({ syncStatus }) => syncStatus);
}
