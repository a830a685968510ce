import { expect, test, vi } from 'vitest';
import { canonicalJson } from '../../core/contracts/canonicalJson.ts';
import type { OfflineLayer, VaultRecord } from '../offlineTypes.ts';
import { changeStored } from '../testing/changeStored.ts';
import { CREW, createTestServer, OTHER_CREW } from '../testing/createTestServer.ts';
import { openTestWindow } from '../testing/openTestWindow.ts';
import { testId, testOperation } from '../testing/workFixtures.ts';
import { encodeBase64 } from './base64.ts';
import { createVaultAccess } from './createVaultAccess.ts';
import { createVaultDatabase } from './createVaultDatabase.ts';

const MIB = 1024 * 1024;
const DAY = 86_400_000;

test('detects a change to any member of a record, while other records stay readable', async () => {
  const { layer, name } = await openVault();
  await layer.putRecord('sync', 'status', { lastSuccessAt: 'now' });
  const [record] = await layer.listVaultRecords('sync');
  if (!record) throw new Error('Nothing was stored.');
  const changes: Partial<VaultRecord>[] = [
    { revision: 2 },
    { sequence: 1 },
    { kind: 'settings' },
    { iv: record.iv.slice(1) },
    { cipher: record.cipher.replace(/^./, (letter) => (letter === 'A' ? 'B' : 'A')) },
    { bytes: 50 * MIB + 1 },
  ];
  for (const change of changes) {
    await expect(layer.decryptRecord({ ...record, ...change })).rejects.toThrow('OFFLINE_CORRUPT');
  }
  expect(await layer.decryptRecord(record)).toEqual({ lastSuccessAt: 'now' });
  await changeStored(name, record.key, { revision: 7 });
  await expect(layer.readVaultRecord('sync', 'status')).rejects.toThrow('OFFLINE_CORRUPT');
  expect(await layer.readVaultRecord('identity', 'identity')).toMatchObject({ id: CREW.id });
});

test('each write increments a record’s revision by one, in every window', async () => {
  const { layer, openWindow } = await openVault();
  const second = openWindow();
  await second.openDeviceVault();
  const writes = Array.from({ length: 8 }, (_, count) =>
    (count % 2 ? layer : second).putRecord('preferences', 'navigation', {
      languageMode: count % 3 ? 'de' : 'ru',
    }),
  );
  await Promise.all(writes);
  const [record] = await second.listVaultRecords('preferences');
  expect(record?.revision).toBe(8);
});

test('refuses writes beyond 50 MiB of data, except those that don’t enlarge their record', async () => {
  const { layer: first, name, openWindow } = await openVault();
  // The budget uses the sizes stored beside the contents, so a small record can pose as a large one.
  await first.putRecord('preferences', 'large', {});
  const [large] = await first.listVaultRecords('preferences');
  await changeStored(name, large?.key ?? '', { bytes: 49 * MIB });
  const layer = openWindow();
  await layer.openDeviceVault();
  const used = (await layer.listVaultRecords()).reduce((sum, { bytes }) => sum + bytes, 0);
  const free = 50 * MIB - used - '{"languageMode":""}'.length - 16;
  const fill = (size: number) =>
    layer.putRecord('preferences', 'navigation', { languageMode: 'x'.repeat(size) as 'de' });
  await expect(fill(free + 1)).rejects.toThrow('OFFLINE_QUOTA');
  expect(await layer.readVaultRecord('preferences', 'navigation')).toBeUndefined();
  await fill(free);
  await fill(free);
  await expect(layer.putRecord('sync', 'status', { lastSuccessAt: '' })).rejects.toThrow('OFFLINE_QUOTA');
});

test('the vault opens offline for seven days after each confirmed sign-in', async () => {
  const { layer, device } = await openVault();
  const reopen = () => {
    layer.lockVault();
    return layer.openDeviceVault();
  };
  device.clockShift = 7 * DAY - 10_000;
  expect(await reopen()).toMatchObject({ id: CREW.id });
  device.clockShift = 7 * DAY + 1000;
  await expect(reopen()).rejects.toThrow('OFFLINE_LEASE_EXPIRED');
  device.clockShift = -61_000;
  await expect(reopen()).rejects.toThrow('OFFLINE_LEASE_EXPIRED');
  expect(layer.getVaultUserId()).toBe('');
  device.clockShift = 7 * DAY + 1000;
  await layer.openDeviceVault({ ...CREW, offlineVerifiedAt: Date.now() + 7 * DAY });
  expect(await reopen()).toMatchObject({ id: CREW.id });
});

test('simultaneous requests to open the vault all succeed', async () => {
  const { openWindow } = await openVault();
  const second = openWindow();
  const identities = await Promise.all([
    second.openDeviceVault(),
    second.openDeviceVault(CREW),
    second.openDeviceVault(),
  ]);
  expect(identities.map((identity) => identity?.id)).toEqual([CREW.id, CREW.id, CREW.id]);
});

test('a corrupt identity record doesn’t keep a confirmed user from the queue', async () => {
  const { layer, name } = await openVault();
  await layer.enqueueOperation(testOperation(1, COMMENT).wire);
  const [identity] = await layer.listVaultRecords('identity');
  await changeStored(name, identity?.key ?? '', { cipher: 'AAAA' });
  layer.lockVault();
  await expect(layer.openDeviceVault()).rejects.toThrow('OFFLINE_CORRUPT');
  await layer.openDeviceVault(CREW);
  expect(await layer.listOperations()).toHaveLength(1);
  layer.lockVault();
  expect(await layer.openDeviceVault()).toMatchObject({ id: CREW.id });
});

test('another user’s sign-in ends the device session and locks the vault in every window', async () => {
  const { layer, openWindow } = await openVault();
  const [second, third] = [openWindow(), openWindow()];
  await second.openDeviceVault();
  await third.switchDeviceSession(OTHER_CREW.id);
  await expect.poll(() => [layer.getVaultUserId(), second.getVaultUserId()]).toEqual(['', '']);
  expect(await second.openDeviceVault()).toBeUndefined();
  await third.createDeviceVault(OTHER_CREW);
  expect(await third.listOperations()).toEqual([]);
  expect(await second.openDeviceVault(CREW)).toMatchObject({ id: CREW.id });
});

test('opening the vault fails each time while an older build’s window blocks the database', async () => {
  const name = crypto.randomUUID();
  const older = await new Promise<IDBDatabase>((resolve) => {
    const opening = indexedDB.open(name, 1);
    opening.onsuccess = () => resolve(opening.result);
  });
  const { layer } = openTestWindow(createTestServer(), name);
  const create = () => layer.createDeviceVault(CREW).then(({ id }) => id, String);
  expect(await create()).toContain('OFFLINE_SCHEMA_BLOCKED');
  expect(await create()).toContain('OFFLINE_SCHEMA_BLOCKED');
  older.close();
  await expect.poll(create).toBe(CREW.id);
});

test('reopens a database connection that the browser has closed', async () => {
  const connections: IDBDatabase[] = [];
  const databaseFactory = replaceOpen((name, version) => {
    const request = indexedDB.open(name, version);
    request.addEventListener('success', () => connections.push(request.result));
    return request;
  });
  const { layer } = openTestWindow(createTestServer(), crypto.randomUUID(), { databaseFactory });
  await layer.createDeviceVault(CREW);
  connections.at(-1)?.close();
  await layer.enqueueOperation(testOperation(1, COMMENT).wire);
  expect(await layer.listOperations()).toHaveLength(1);
  expect(connections).toHaveLength(2);
});

test('a left page keeps no transaction open, and repeats it when the user returns', async () => {
  const events = new EventTarget();
  const access = createVaultAccess({ events });
  const database = createVaultDatabase(
    { databaseFactory: indexedDB, databaseName: crypto.randomUUID(), events },
    access,
  );
  let attempts = 0;
  const writing = database.runVaultTransaction(['meta'], 'readwrite', async (transaction) => {
    attempts += 1;
    const meta = transaction.objectStore('meta');
    while (attempts === 1) await meta.get('sequence');
    await meta.add({ id: 'sequence', sequence: attempts });
  });
  await expect.poll(() => attempts).toBe(1);
  leave(events);
  await writing;
  const stored = await database.runVaultTransaction(['meta'], 'readonly', (transaction) =>
    transaction.objectStore('meta').getAll(),
  );
  expect(stored).toEqual([{ id: 'sequence', sequence: 2 }]);
});

test('a page that is left while it creates the database starts over when the user returns', async () => {
  const events = new EventTarget();
  const requests: IDBOpenDBRequest[] = [];
  const databaseFactory = replaceOpen((name, version) => {
    const request = indexedDB.open(name, version);
    if (requests.push(request) > 1) return request;
    // Added later than the listener that creates the stores, so that these exist.
    queueMicrotask(() =>
      request.addEventListener('upgradeneeded', () => {
        const reading = request.transaction?.objectStore('meta').count();
        reading?.addEventListener('success', () => leave(events));
      }),
    );
    return request;
  });
  const { layer } = openTestWindow(createTestServer(), crypto.randomUUID(), { databaseFactory, events });
  await layer.createDeviceVault(CREW);
  expect(requests[0]?.error?.name).toBe('AbortError');
});

test.each([
  ['the user has signed out', (next: OfflineLayer) => next.logoutDevice()],
  [
    'another user has signed in',
    async (next: OfflineLayer) => {
      await next.switchDeviceSession(OTHER_CREW.id);
      await next.createDeviceVault(OTHER_CREW);
    },
  ],
])(
  'a page to which the user returns shows what other pages have stored since, and is locked if %s',
  async (_, end) => {
    const { layer: next, name } = await openVault();
    // Safari delivers no messages to a left page.
    const channel = new BroadcastChannel('unheard');
    const { layer: left } = openTestWindow(createTestServer(), name, { channel });
    await left.openDeviceVault();
    expect(await left.listOperations()).toEqual([]);
    const leaveAndReturn = () => {
      leave(left.events);
      left.events.dispatchEvent(Object.assign(new Event('pageshow'), { persisted: true }));
    };

    await next.enqueueOperation(testOperation(1, COMMENT).wire);
    leaveAndReturn();
    expect(await left.listOperations()).toHaveLength(1);
    await end(next);
    leaveAndReturn();
    await expect(left.listOperations()).rejects.toThrow('OFFLINE_LOCKED');
  },
);

test('a vault that was opened on a full disk stays open when the user returns to the page', async () => {
  const { layer } = await openVault();
  await layer.logoutDevice();
  await layer.clearDeviceLogout(CREW.id);
  const put = IDBObjectStore.prototype.put;
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (this: IDBObjectStore, value, key) {
    if (this.name === 'accounts') throw new DOMException('full', 'QuotaExceededError');
    return put.call(this, value, key);
  });
  await layer.openDeviceVault(CREW);
  leave(layer.events);
  expect(await layer.listOperations()).toEqual([]);
});

test.each([
  [
    'asks for a reload if Safari has ended its database process',
    'Connection to Indexed Database server lost. Refresh the page to try again',
    'OFFLINE_STORAGE_LOST',
    true,
  ],
  [
    'asks for no reload if Chrome can’t open the database on a full disk',
    'Internal error opening backing store for indexedDB.open.',
    'Internal error',
    false,
  ],
])('%s', async (_, message, failure, asksForReload) => {
  const connections: IDBDatabase[] = [];
  const databaseFactory = replaceOpen((name, version) => {
    if (connections.length > 0) return failingRequest(new DOMException(message, 'UnknownError'));
    const request = indexedDB.open(name, version);
    request.addEventListener('success', () => connections.push(request.result));
    return request;
  });
  const { layer } = openTestWindow(createTestServer(), crypto.randomUUID(), { databaseFactory });
  await layer.createDeviceVault(CREW);
  const onLost = vi.fn();
  layer.events.addEventListener('nrv:storage-lost', onLost);
  connections[0]?.close();
  connections[0]?.dispatchEvent(new Event('close'));
  if (asksForReload) await expect.poll(() => onLost).toHaveBeenCalledOnce();
  await expect(layer.enqueueOperation(testOperation(1, COMMENT).wire)).rejects.toThrow(failure);
  expect(onLost.mock.calls.length > 0).toBe(asksForReload);
});

test('a user whose account the browser has lost gets a new vault, without the unreadable records', async () => {
  const { layer, name } = await openVault();
  await layer.enqueueOperation(testOperation(1, COMMENT).wire);
  const database = await new Promise<IDBDatabase>((resolve) => {
    const opening = indexedDB.open(name);
    opening.onsuccess = () => resolve(opening.result);
  });
  database.transaction('accounts', 'readwrite').objectStore('accounts').delete(CREW.id);
  database.close();
  const next = openTestWindow(createTestServer(), name).layer;
  await next.createDeviceVault(CREW);
  expect(await next.listOperations()).toEqual([]);
});

test('migrates a legacy vault with its undelivered work, and delivers it', async () => {
  const { layer, name } = await openVault();
  const image = new TextEncoder().encode('a photo taken long ago');
  await layer.enqueueOperation(photoOf(image, await sha256(image)), [], {
    data: encodeBase64(image),
    thumb: encodeBase64(image),
  });
  await turnIntoOlderForm(layer, name, 'rain and sun');
  layer.lockVault();

  await expect(layer.openDeviceVault()).rejects.toThrow('OFFLINE_MIGRATION_REQUIRED');
  await expect(layer.migrateLegacyVault(CREW.id, 'snow and sun', CREW)).rejects.toThrow(
    'OFFLINE_UNLOCK_FAILED',
  );
  expect(await layer.listAccounts()).toMatchObject([{ format: 1 }]);
  expect(await layer.migrateLegacyVault(CREW.id, 'rain and sun', CREW)).toEqual({ records: 4, pending: 1 });
  expect(await layer.listAccounts()).toMatchObject([{ format: 2, legacyBackup: { format: 1 } }]);
  await layer.runSync();
  expect(await layer.listOperations()).toMatchObject([{ syncStatus: 'SYNCED' }]);
});

test('imports the checklist items of older builds once, and skips malformed entries', async () => {
  const item = {
    operationId: testId('old'),
    kvzId: testId('kvz1'),
    code: 'PIPES',
    version: 3,
    completed: true,
  };
  // The last item of "site" reuses the operation id of the item before for other content, so it can't be imported.
  const entries = new Map([
    ['nrv.work.queue.broken', '{'],
    [
      `nrv.work.queue.${testId('site')}`,
      JSON.stringify({ userId: CREW.id, value: [{ code: 'PIPES' }, item, { ...item, code: '?' }] }),
    ],
    [
      `nrv.work.queue.${testId('farm')}`,
      JSON.stringify({ userId: CREW.id, value: [{ ...item, operationId: testId('new') }] }),
    ],
  ]);
  const { layer } = openTestWindow(createTestServer(), crypto.randomUUID(), {
    tabStorage: {
      get length() {
        return entries.size;
      },
      key: (position) => [...entries.keys()][position] ?? null,
      getItem: (name) => entries.get(name) ?? null,
      removeItem: (name) => entries.delete(name),
    },
  });
  await layer.createDeviceVault(CREW);
  expect(await layer.migrateLegacyQueuesOnce()).toBe(2);
  expect(await layer.migrateLegacyQueues()).toBe(0);
  expect([...entries.keys()]).toEqual(['nrv.work.queue.broken', `nrv.work.queue.${testId('site')}`]);
});

const COMMENT = {
  operationType: 'COMMENT',
  objectType: 'Kvz',
  objectId: testId('kvz1'),
  payload: { text: 'Rain' },
} as const;

/** The browser's database, with another way to open it. */
function replaceOpen(open: IDBFactory['open']): IDBFactory {
  return new Proxy(indexedDB, {
    get: (factory, member) => (member === 'open' ? open : Reflect.get(factory, member)),
  });
}

function failingRequest(error: DOMException): IDBOpenDBRequest {
  const request = Object.assign(new EventTarget(), { error, onerror: () => {} });
  queueMicrotask(() => request.onerror());
  return request as unknown as IDBOpenDBRequest; // Only an error is ever read from it.
}

/** What happens when the user leaves a page that the browser keeps in memory. */
function leave(events: EventTarget): void {
  events.dispatchEvent(Object.assign(new Event('pagehide'), { persisted: true }));
}

async function openVault() {
  const server = createTestServer();
  const name = crypto.randomUUID();
  const { layer, device } = openTestWindow(server, name);
  await layer.createDeviceVault(CREW);
  return { layer, device, name, openWindow: () => openTestWindow(server, name).layer };
}

function photoOf(image: Uint8Array, hash: string) {
  const payload = {
    taskId: testId('kvz1'),
    scope: { type: 'GENERAL' },
    comment: '',
    ...{ capturedAt: null, timeSource: 'GALLERY', gps: null, mime: 'image/jpeg' },
    ...{ byteSize: image.length, width: 10, height: 10, sha256: hash, watermarkVersion: 0 },
  };
  return testOperation(1, { ...COMMENT, operationType: 'PHOTO_UPLOAD', payload }).wire;
}

async function sha256(bytes: Uint8Array<ArrayBuffer>): Promise<string> {
  const hash = new Uint8Array(await crypto.subtle.digest('SHA-256', bytes));
  return Array.from(hash, (byte) => byte.toString(16).padStart(2, '0')).join('');
}

/** Re-encrypts the vault's records with a key protected by a pass phrase, as old builds did. */
async function turnIntoOlderForm(layer: OfflineLayer, name: string, passPhrase: string): Promise<void> {
  const { userId } = layer.requireVault();
  const dataKey = crypto.getRandomValues(new Uint8Array(32));
  const [salt, iv] = [crypto.getRandomValues(new Uint8Array(16)), crypto.getRandomValues(new Uint8Array(12))];
  const encode = (text: string) => new TextEncoder().encode(text);
  const phrase = await crypto.subtle.importKey('raw', encode(passPhrase), 'PBKDF2', false, ['deriveKey']);
  const wrappingKey = await crypto.subtle.deriveKey(
    { name: 'PBKDF2', hash: 'SHA-256', salt, iterations: 600_000 },
    phrase,
    { name: 'AES-GCM', length: 256 },
    false,
    ['encrypt'],
  );
  const wrapped = await crypto.subtle.encrypt(
    { name: 'AES-GCM', iv, additionalData: encode(userId) },
    wrappingKey,
    dataKey,
  );
  const key = await crypto.subtle.importKey('raw', dataKey, 'AES-GCM', false, ['encrypt']);
  for (const record of await layer.listVaultRecords()) {
    const { kind, revision, sequence } = record;
    const header = { format: 1, key: record.key, kind, revision, sequence, userId };
    const algorithm = { name: 'AES-GCM', iv, additionalData: encode(canonicalJson(header)) };
    const text = encode(JSON.stringify(await layer.decryptRecord(record)));
    const cipher = new Uint8Array(await crypto.subtle.encrypt(algorithm, key, text));
    await changeStored(name, record.key, { iv: encodeBase64(iv), cipher: encodeBase64(cipher) });
  }
  await changeStored(
    name,
    userId,
    {
      format: 1,
      salt: encodeBase64(salt),
      iv: encodeBase64(iv),
      wrapped: encodeBase64(new Uint8Array(wrapped)),
      iterations: 600_000,
    },
    'accounts',
  );
}
