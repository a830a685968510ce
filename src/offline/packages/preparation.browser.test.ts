import { expect, test } from 'vitest';
import type { DeviceOfflineState, OfflineLayer, SignInView } from '../offlineTypes.ts';
import { CREW, createTestServer, OTHER_CREW, refuse } from '../testing/createTestServer.ts';
import { openTestWindow, tickCabinet } from '../testing/openTestWindow.ts';
import { PROJECT_ID, testId } from '../testing/workFixtures.ts';

const SIGNED_IN: SignInView = { serverUser: CREW, verified: true, unreachable: false, unauthorized: false };
const AWAY: SignInView = { verified: false, unreachable: true, unauthorized: false };

test('all projects come onto the device, and what the server no longer has leaves it', async () => {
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

test('a preparation that breaks off keeps what came and says why', async () => {
  const server = createTestServer();
  server.cabinetIds = Array.from({ length: 60 }, (_, number) => testId(`k${number}`));
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await layer.createDeviceVault(CREW);
  let count = 0;
  const pauseAtThird = (carryOut: () => unknown) => {
    count += 1;
    return count === 3 ? refuse(429)(carryOut) : carryOut();
  };
  server.disturb(/package/, pauseAtThird, 3);
  await layer.prepareOfflinePackages();
  expect(layer.getPreparationState()).toMatchObject({ ready: 0, partial: 1, error: 'RATE_LIMITED' });
  expect((await layer.readVaultRecord('package', PROJECT_ID))?.preparation).toMatchObject({
    loadedObjects: 50,
  });
});

test('an answer that was asked for before a delivery doesn’t bring the old value back', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await layer.createDeviceVault(CREW);
  await layer.refreshPackage(PROJECT_ID);
  let letGo = () => {};
  const held = new Promise<void>((resolve) => {
    letGo = resolve;
  });
  server.disturb(/package$/, async (carryOut) => {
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

test('the device opens with a confirmed sign-in, and later without a network', async () => {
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

test('a server in trouble leaves the crew its vault; a refused sign-in doesn’t', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await follow(layer, SIGNED_IN);
  server.disturb(/auth.me/, refuse(503));
  layer.deviceBootstrap.retry();
  await expect
    .poll(() => layer.deviceBootstrap.getState())
    .toMatchObject({ identity: { id: CREW.id }, error: 'SERVER_ERROR' });
  layer.lockVault();
  expect(await follow(layer, { ...AWAY, unauthorized: true })).toMatchObject({ identity: undefined });
});

/** Lets the bootstrap take a sign-in and gives what it decides. */
async function follow(layer: OfflineLayer, signIn: SignInView): Promise<DeviceOfflineState> {
  const { deviceBootstrap } = layer;
  const before = deviceBootstrap.getState();
  deviceBootstrap.follow(signIn);
  await expect.poll(() => deviceBootstrap.getState()).not.toBe(before);
  return deviceBootstrap.getState();
}

test('whoever takes over the device in the middle of a preparation gets his packages, too', async () => {
  const server = createTestServer();
  const { layer } = openTestWindow(server, crypto.randomUUID());
  await layer.createDeviceVault(CREW);
  let next: Promise<void> | undefined;
  server.disturb(/package/, async (carryOut) => {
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
