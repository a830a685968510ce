import { expect, test } from 'vitest';
import type { WorkObject } from '../../core/contracts/work.ts';
import type { DeviceOfflineState, OfflineLayer, SignInView, StoredPackage } from '../offlineTypes.ts';
import { changeStored } from '../testing/changeStored.ts';
import { CREW, createTestServer, OTHER_CREW, refuse } from '../testing/createTestServer.ts';
import { openTestWindow, prepareDevice, tickCabinet } from '../testing/openTestWindow.ts';
import { PROJECT_ID, testCable, testId, testObject, testPackage } from '../testing/workFixtures.ts';
import { packageWorkSummary } from '../work/packageWorkSummary.ts';
import { isUsablePackage } from './isUsablePackage.ts';

const SIGNED_IN: SignInView = { serverUser: CREW, verified: true, unreachable: false, unauthorized: false };
const AWAY: SignInView = { verified: false, unreachable: true, unauthorized: false };
const SIGNED_OUT: SignInView = { verified: false, unreachable: false, unauthorized: true };

test('downloads all projects, and removes objects that the server no longer has', async () => {
  const server = createTestServer();
  server.cabinetIds = Array.from({ length: 60 }, (_, number) => testId(`k${number}`));
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await layer.createDeviceVault(CREW);
  await layer.prepareOfflinePackages();
  expect(layer.getPreparationState()).toEqual({
    running: false,
    projects: 1,
    ready: 1,
    partial: 0,
    error: '',
  });
  expect(server.count(/package/)).toBe(3);
  expect((await layer.readVaultRecord('package', PROJECT_ID))?.preparation).toEqual({
    totalObjects: 60,
    loadedObjects: 60,
    complete: true,
  });

  server.cabinetIds = server.cabinetIds.slice(0, 59);
  await layer.prepareOfflinePackages();
  expect(server.count(/package/)).toBe(3);
  await layer.prepareOfflinePackages(true);
  expect((await layer.readVaultRecord('package', PROJECT_ID))?.objectCount).toBe(59);
});

test('an interrupted preparation keeps what has arrived and reports the reason', async () => {
  const server = createTestServer();
  server.cabinetIds = Array.from({ length: 60 }, (_, number) => testId(`k${number}`));
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await layer.createDeviceVault(CREW);
  let count = 0;
  const pauseAtThird = (carryOut: () => unknown) => {
    count += 1;
    return count === 3 ? refuse(429)(carryOut) : carryOut();
  };
  server.injectFault(/package/, pauseAtThird, 3);
  await layer.prepareOfflinePackages();
  expect(layer.getPreparationState()).toMatchObject({ ready: 0, partial: 1, error: 'RATE_LIMITED' });
  expect((await layer.readVaultRecord('package', PROJECT_ID))?.preparation).toMatchObject({
    loadedObjects: 50,
  });
});

test('a preparation that loses the connection stores how much is missing, and continues once it is back', async () => {
  const server = createTestServer();
  const name = crypto.randomUUID();
  const further = ['p2', 'p3', 'p4'].map(testId);
  for (const projectId of further) server.projectIds.add(projectId);
  const { layer, device } = openTestWindow(server, name);
  await layer.createDeviceVault(CREW);
  const goDark = () => {
    device.isOnline = false;
    return refuse(0)(() => {});
  };
  server.injectFault(new RegExp(`${further[1]}/work`), goDark);
  await layer.prepareOfflinePackages();
  expect(await layer.readVaultRecord('preparation', 'status')).toMatchObject({ projects: 4, ready: 2 });
  expect(await layer.readVaultRecords('package')).toHaveLength(2);

  device.isOnline = true;
  await layer.prepareOfflinePackages();
  expect(await layer.readVaultRecords('package')).toHaveLength(4);
});

test('refreshes an opened object alone, and writes the package only if anything has changed', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  const before = await layer.readVaultRecord('package', PROJECT_ID);
  const packageRequests = server.count(/package/);

  layer.renewInBackground(PROJECT_ID, [testId('kvz1')]);
  await expect.poll(() => server.count(/package/)).toBe(packageRequests + 1);
  server.items.set(`${testId('kvz1')}|KVZ_CHECKLIST|PIPES`, { version: 1, value: { completed: true } });
  expect(await layer.readVaultRecord('package', PROJECT_ID)).toBe(before);

  // After a temporary failure the refresh is retried.
  server.injectFault(/package/, refuse(503));
  layer.renewInBackground(PROJECT_ID, [testId('kvz1')]);
  await expect.poll(() => server.count(/package/)).toBe(packageRequests + 2);
  layer.renewInBackground(PROJECT_ID, [testId('kvz2')]);
  const isTicked = async () => {
    const stored = await layer.readVaultRecord('package', PROJECT_ID);
    const cabinet = stored?.snapshots.find(({ id }) => id === testId('kvz1'));
    return cabinet?.data.checklist?.[0]?.completed;
  };
  await expect.poll(isTicked).toBe(true);
  expect(server.requests.at(-1)).toContain(`ids=${testId('kvz1')}`);
});

test('downloads a listed project that the device lacks, and listed objects whose state differs', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await layer.createDeviceVault(CREW);
  await layer.prepareOfflinePackages();
  await layer.markProjectDeleted(PROJECT_ID);
  const isUsable = async () => {
    const stored = await layer.readVaultRecord('package', PROJECT_ID);
    return stored !== undefined && isUsablePackage(stored);
  };
  expect(await isUsable()).toBe(false);
  layer.refreshStoredProjects([PROJECT_ID]);
  await expect.poll(isUsable).toBe(true);

  // Only package requests, since others, such as the one for the photo settings, may arrive at any time.
  const packageRequests = () => server.requests.filter((request) => request.includes('package'));
  const { length } = packageRequests();
  const known = testObject('kvz1');
  layer.refreshStoredWork(PROJECT_ID, [
    { ...known, label: testId('kvz1') },
    { ...testObject('kvz2'), label: testId('kvz2'), status: 'COMPLETED' },
  ]);
  await expect.poll(packageRequests).toHaveLength(length + 1);
  expect(packageRequests().at(-1)).toContain(`ids=${testId('kvz2')}`);
});

test('refreshes finished work once for each listed update, even if the new copy still has an older time', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  const [id = ''] = server.cabinetIds;
  let updatedAt = '2026-03-01T08:00:00Z';
  const stamp = (carryOut: () => unknown) => {
    const answer = carryOut() as StoredPackage;
    return { ...answer, objects: answer.objects.map((object) => ({ ...object, updatedAt })) };
  };
  server.injectFault(/package/, stamp, 99);
  await layer.refreshPackage(PROJECT_ID);
  const packageRequests = server.count(/package/);
  const look = async (time: string) => {
    layer.refreshStoredWork(PROJECT_ID, [{ ...testObject('kvz1'), id, label: id, updatedAt: time }]);
    await new Promise((resolve) => setTimeout(resolve, 100));
    return server.count(/package/) - packageRequests;
  };
  expect(await look(updatedAt)).toBe(0);
  expect(await look('2026-03-01T09:00:00Z')).toBe(1);
  expect(await look('2026-03-01T09:00:00Z')).toBe(1);
  updatedAt = '2026-03-01T10:00:00Z';
  expect(await look(updatedAt)).toBe(2);
  expect(await look(updatedAt)).toBe(2);
});

test('a summary that differs from the device’s copy refreshes the changed objects and the progress', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  const listed = server.cabinetIds.map((id) => ({ ...testObject('kvz'), id, label: id }));
  const [changed] = listed;
  if (changed) changed.status = 'COMPLETED';
  const overall = { percent: 85 };
  server.injectFault(/work.page/, () => ({ objects: listed, total: listed.length }), 9);
  server.injectFault(/package/, (carryOut) => Object.assign(Object(carryOut()), { progress: overall }), 9);
  const summary = { ...packageWorkSummary(testPackage([])), overall };
  layer.refreshStoredSummary(PROJECT_ID, summary);
  const readProgress = async () => (await layer.readVaultRecord('package', PROJECT_ID))?.progress;
  await expect.poll(readProgress).toEqual(overall);
  expect(server.requests.at(-1)).toMatch(new RegExp(`ids=${changed?.id}$`));

  const { length } = server.requests;
  layer.refreshStoredSummary(PROJECT_ID, { ...summary });
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(server.requests).toHaveLength(length);
});

test('a summary that differs from the device’s copy again triggers another refresh, but only one', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  const stored = await layer.readVaultRecord('package', PROJECT_ID);
  const known = packageWorkSummary(stored ?? testPackage([]));
  const outdated = { ...known, overall: { ...known.overall, percent: 1 } };
  const packageRequests = server.count(/package/);
  const look = async (figures: typeof known) => {
    layer.refreshStoredSummary(PROJECT_ID, figures);
    await new Promise((resolve) => setTimeout(resolve, 100));
    return server.count(/package/) - packageRequests;
  };
  expect(await look(outdated)).toBe(1);
  expect(await look(outdated)).toBe(1);
  expect(await look(known)).toBe(1);
  expect(await look(outdated)).toBe(2);
});

test.each([
  [
    'a refresh of one of its objects',
    (layer: OfflineLayer) => layer.renewInBackground(PROJECT_ID, [testId('kvz1')]),
  ],
  ['a project list without it', (layer: OfflineLayer) => layer.refreshStoredProjects([])],
])('a project that its user may no longer access is removed from the device after %s', async (_, look) => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await layer.createDeviceVault(CREW);
  await layer.prepareOfflinePackages();
  const isRevoked = async () => (await layer.readVaultRecord('package', PROJECT_ID))?.revoked ?? false;
  // A single refused request doesn't mean that access to the project was lost.
  server.injectFault(/package/, refuse(403, 'FORBIDDEN'));
  layer.renewInBackground(PROJECT_ID, [testId('kvz1')]);
  await expect.poll(() => server.count(/lifecycle/)).toBe(1);
  // Neither does a list that couldn't be read completely.
  layer.refreshStoredProjects([]);
  await expect.poll(() => server.count(/lifecycle/)).toBe(2);
  expect(await isRevoked()).toBe(false);

  server.projectIds.delete(PROJECT_ID);
  look(layer);
  await expect.poll(isRevoked).toBe(true);
});

test('removes a cable deleted by the office when the object at either end is refreshed', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await layer.createDeviceVault(CREW);
  const [near = '', far = ''] = server.cabinetIds;
  const cable = testCable('ring', { endpoints: [{ id: near }, { id: far }] });
  server.injectFault(/package/, (carryOut) => Object.assign(Object(carryOut()), { cables: [cable] }));
  await layer.prepareOfflinePackages();
  const countCables = async () => (await layer.readVaultRecord('package', PROJECT_ID))?.cables.length;
  expect(await countCables()).toBe(1);
  layer.renewInBackground(PROJECT_ID, [near]);
  await expect.poll(countCables).toBe(0);
});

test('downloads the user’s own tasks, but no others, beyond the listed part of a large project', async () => {
  const server = createTestServer();
  server.cabinetIds = ['near', 'own', 'next', 'far'].map(testId);
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await layer.createDeviceVault(CREW);
  server.injectFault(/work.page=\d+$/, () => ({ objects: [{ id: testId('near') }], total: 4 }), 8);
  server.injectFault(/assignee=/, () => ({ objects: [{ id: testId('own') }], total: 1 }));
  await layer.prepareOfflinePackages();
  const readStored = () => layer.readVaultRecord('package', PROJECT_ID);
  const readIds = async () => (await readStored())?.objects.map(({ id }) => id).sort();
  expect(await readIds()).toEqual(['near', 'own'].map(testId).sort());
  expect((await readStored())?.preparation).toEqual({ totalObjects: 4, loadedObjects: 2, complete: false });
  const assignee = { id: CREW.id, name: CREW.name };
  layer.refreshStoredWork(PROJECT_ID, [testObject('far'), testObject('next', { assignee })]);
  await expect.poll(readIds).toEqual(['near', 'own', 'next'].map(testId).sort());
});

test('downloads an object once if a list of the server lacks it, even if the new copy still belongs on the list', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await layer.createDeviceVault(CREW);
  const [id = ''] = server.cabinetIds;
  const assignee = { id: CREW.id, name: CREW.name };
  const assign = (carryOut: () => unknown) => {
    const answer = carryOut() as StoredPackage;
    return { ...answer, objects: answer.objects.map((object) => ({ ...object, assignee })) };
  };
  server.injectFault(/package/, assign, 99);
  await layer.prepareOfflinePackages();
  const packageRequests = server.count(/package/);
  const look = async (listed: readonly string[]) => {
    layer.refreshStoredList(
      'ownTasks',
      listed.map((taskId) => ({ id: taskId, assignee })),
    );
    await new Promise((resolve) => setTimeout(resolve, 100));
    return server.count(/package/) - packageRequests;
  };
  expect(await look(server.cabinetIds)).toBe(0);
  const others = server.cabinetIds.filter((taskId) => taskId !== id);
  expect(await look(others)).toBe(1);
  expect(server.requests.findLast((request) => request.includes('package'))).toContain(`ids=${id}`);
  expect(await look(others)).toBe(1);
  // After list and copy have agreed, the same difference triggers another refresh.
  expect(await look(server.cabinetIds)).toBe(1);
  expect(await look(others)).toBe(2);
});

test('a project with a malformed package isn’t downloaded again with every project list', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await layer.createDeviceVault(CREW);
  server.injectFault(/package/, () => ({}), 9);
  await layer.prepareOfflinePackages();
  const look = async () => {
    layer.refreshStoredProjects([PROJECT_ID]);
    await new Promise((resolve) => setTimeout(resolve, 100));
    return server.count(/package/);
  };
  const afterFirst = await look();
  expect(await look()).toBe(afterFirst);

  // For the next user, the download is tried again.
  layer.lockVault();
  server.user = OTHER_CREW;
  await layer.createDeviceVault(OTHER_CREW);
  await layer.prepareOfflinePackages();
  const afterPreparation = server.count(/package/);
  expect(await look()).toBe(afterPreparation + 1);
});

const ODD = [{ label: undefined }, { status: undefined }, { progress: 'half' }, { kind: 'Schacht' }];

test('removes objects of unknown kinds, but keeps those with other malformed members', async () => {
  const server = createTestServer();
  server.cabinetIds = ['whole', 'o0', 'o1', 'o2', 'o3'].map(testId);
  const name = crypto.randomUUID();
  const { layer } = openTestWindow(server, name);
  await layer.createDeviceVault(CREW);
  server.injectFault(/package/, (carryOut) => {
    const answer = carryOut() as StoredPackage;
    const objects = answer.objects.map((object, at) => ({ ...object, ...ODD[at - 1] }));
    return { ...answer, objects };
  });
  await layer.refreshPackage(PROJECT_ID);
  const expected = {
    objects: ['whole', 'o0', 'o1', 'o2'].map((id) => ({ id: testId(id) })),
    snapshots: ['whole', 'o0', 'o1', 'o2'].map((id) => ({ id: testId(id) })),
    objectCount: 4,
    preparation: { totalObjects: 5, loadedObjects: 4, complete: false },
  };
  expect(await layer.readVaultRecord('package', PROJECT_ID)).toMatchObject(expected);

  // The same objects, stored by an older build.
  const objects = [{}, ...ODD].map(
    (members, at) =>
      [{ ...testObject(at === 0 ? 'whole' : `o${at - 1}`), ...members } as WorkObject, {}] as const,
  );
  const preparation = { totalObjects: 5, loadedObjects: 5, complete: true };
  await storeAsIs(layer, name, testPackage(objects, { preparation }));
  const next = openTestWindow(server, name).layer;
  await next.openDeviceVault();
  expect(await next.readVaultRecords('package')).toMatchObject([expected]);
});

test.each([null, undefined])(
  'a package is usable even if its progress and its cables are %s',
  async (missing) => {
    const server = createTestServer();
    const name = crypto.randomUUID();
    const { layer } = openTestWindow(server, name);
    await layer.createDeviceVault(CREW);
    server.injectFault(
      /package/,
      (carryOut) => ({ ...(carryOut() as object), progress: missing, cables: missing }),
      9,
    );
    await layer.refreshPackage(PROJECT_ID);
    const expected = { progress: { percent: null }, cables: [] };
    expect(await layer.readVaultRecord('package', PROJECT_ID)).toMatchObject(expected);

    // The same values, stored unnormalized by an older build.
    await storeAsIs(layer, name, { ...testPackage([]), progress: missing, cables: missing });
    const next = openTestWindow(server, name).layer;
    await next.openDeviceVault();
    const [stored] = await next.readVaultRecords('package');
    expect(stored).toMatchObject(expected);
    expect(stored && isUsablePackage(stored)).toBe(true);
  },
);

test('an answer requested before a delivery doesn’t restore the old value', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await layer.createDeviceVault(CREW);
  await layer.refreshPackage(PROJECT_ID);
  let letGo = () => {};
  const held = new Promise<void>((resolve) => {
    letGo = resolve;
  });
  server.injectFault(/package$/, async (carryOut) => {
    const answer = carryOut();
    await held;
    return answer;
  });
  const late = layer.refreshPackage(PROJECT_ID);
  await expect.poll(() => server.count(/package$/)).toBe(2);
  await tickCabinet(layer, true);
  await layer.runSync();
  letGo();
  await late;
  expect(await layer.purgeSyncedOperations()).toBe(1);
  await tickCabinet(layer, false);
  await layer.runSync();
  expect(server.applied.map(({ baseVersion }) => baseVersion)).toEqual([0, 1]);
});

test('opens the vault after a confirmed sign-in, and later without a connection', async () => {
  const server = createTestServer();
  const name = crypto.randomUUID();
  const first = openTestWindow(server, name).layer;
  expect(await follow(first, SIGNED_IN)).toMatchObject({ identity: { id: CREW.id }, error: '' });
  await expect.poll(() => first.getPreparationState().ready).toBe(1);

  const next = openTestWindow(server, name).layer;
  expect(await follow(next, AWAY)).toMatchObject({ identity: { id: CREW.id } });
  const stranger = openTestWindow(server, name).layer;
  expect(await follow(stranger, { ...AWAY, serverUser: OTHER_CREW })).toMatchObject({
    identity: undefined,
    error: 'OFFLINE_ACCOUNT_MISMATCH',
  });
});

test.each([
  ['no answer', refuse(0)],
  ['a server error', refuse(503)],
  ['a rate limit', refuse(429)],
])('%s when the session is checked again leaves the stored work available', async (_, fault) => {
  const server = createTestServer();
  const name = crypto.randomUUID();
  await follow(openTestWindow(server, name).layer, SIGNED_IN);
  const { layer } = openTestWindow(server, name);
  server.injectFault(/auth.me/, fault);
  expect(await follow(layer, SIGNED_IN)).toMatchObject({ identity: { id: CREW.id }, error: '' });
});

test.each([
  ['answers', undefined, [3_000, 10_000], { identity: { id: CREW.id }, error: '' }],
  ['refuses', refuse(401, 'UNAUTHORIZED'), [3_000, 10_000], { identity: undefined, error: 'UNAUTHORIZED' }],
])('a new device repeats the session check until the server %s', async (_, answer, expected, state) => {
  const server = createTestServer();
  const pauses: number[] = [];
  const { layer } = openTestWindow(server, crypto.randomUUID(), {
    clock: {
      now: Date.now,
      monotonic: () => performance.now(),
      startTimer: (milliseconds, action) => {
        if (![3_000, 10_000].includes(milliseconds)) return () => {};
        pauses.push(milliseconds);
        queueMicrotask(action);
        return () => {};
      },
    },
  });
  server.injectFault(/auth.me/, refuse(0), 2);
  if (answer) server.injectFault(/auth.me/, answer, 99);
  layer.deviceBootstrap.follow(SIGNED_IN);
  await expect.poll(() => layer.deviceBootstrap.getState()).toMatchObject(state);
  expect(pauses).toEqual(expected);
});

test('asks for the pass phrase of a legacy vault only while its user is signed in', async () => {
  const server = createTestServer();
  const name = crypto.randomUUID();
  await follow(openTestWindow(server, name).layer, SIGNED_IN);
  await changeStored(name, CREW.id, { format: 1 }, 'accounts');

  const { layer } = openTestWindow(server, name);
  expect(await follow(layer, SIGNED_IN)).toMatchObject({ legacy: CREW.id });
  expect(await follow(layer, SIGNED_OUT)).toMatchObject({ legacy: undefined });
});

test('opens no vault after the server has refused the session', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await follow(layer, SIGNED_IN);
  layer.lockVault();
  expect(await follow(layer, { ...AWAY, unauthorized: true })).toMatchObject({ identity: undefined });
});

test.each([
  ['creates', false],
  ['opens', true],
])('%s no vault if the session ends while the server is asked for the user', async (_, isKnown) => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  if (isKnown) await layer.createDeviceVault(CREW);
  layer.lockVault();
  server.injectFault(/auth.me/, (carryOut) => {
    layer.lockVault();
    return carryOut();
  });
  expect(await follow(layer, SIGNED_IN)).toMatchObject({ identity: undefined });
  expect(layer.isVaultOpen()).toBe(false);
});

/** Passes a sign-in to the bootstrap and returns the resulting state. */
async function follow(layer: OfflineLayer, signIn: SignInView): Promise<DeviceOfflineState> {
  const { deviceBootstrap } = layer;
  const before = deviceBootstrap.getState();
  deviceBootstrap.follow(signIn);
  await expect.poll(() => deviceBootstrap.getState()).not.toBe(before);
  return deviceBootstrap.getState();
}

test('a user who signs in during the previous user’s preparation also gets their packages', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await layer.createDeviceVault(CREW);
  let next: Promise<void> | undefined;
  server.injectFault(/package/, async (carryOut) => {
    layer.lockVault();
    server.user = OTHER_CREW;
    await layer.createDeviceVault(OTHER_CREW);
    next = layer.prepareOfflinePackages();
    return carryOut();
  });
  await layer.prepareOfflinePackages();
  await next;
  expect(layer.getPreparationState()).toMatchObject({ running: false, ready: 1, error: '' });
  expect((await layer.readVaultRecord('package', PROJECT_ID))?.user.id).toBe(OTHER_CREW.id);
});

async function storeAsIs(layer: OfflineLayer, name: string, stored: object): Promise<void> {
  const record = await layer.encryptRecord('package', PROJECT_ID, stored as StoredPackage, 9);
  await changeStored(name, record.key, record);
}
