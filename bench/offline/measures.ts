import { openDevice } from '../../dev/offline/openDevice.ts';
import { queueOriginal } from '../../dev/photos/queueOriginal.ts';
import { getCsrfToken } from '../../src/core/api/serverClient.ts';
import type { FieldOperationRequest, StoredPackage } from '../../src/offline/offlineTypes.ts';
import { VAULT_DB_NAME } from '../../src/offline/vault/createVaultDatabase.ts';
import { listTicks } from '../listTicks.ts';
import { compareOverlay } from './compareOverlay.ts';
import { openPlainDatabase, readPlainly, writePlainly } from './plainQueue.ts';

/** Times in milliseconds of the offline layer, and of the plain code that it is compared with. */
export interface Times {
  readonly layer: number[];
  readonly plain: number[];
}

/** A recorded request, to be sent again without the offline layer. */
export interface SentRequest {
  readonly method: string;
  readonly path: string;
  readonly body: string | null;
}

const device = openDevice();
const { layer } = device;
// How many checklist items are reserved for `compareWrites`. No other operation may be queued for them.
const measuredItems = 400;

const measures = {
  async start(login: string, password: string, projectNames: readonly string[]) {
    await device.signIn(login, password);
    for (const name of projectNames) await device.takeAlong(name);
  },

  /** Queues operations, alternating between the projects on the device. */
  async fill(operations: number) {
    const entries = (await layer.readVaultRecords('package')).map((stored) =>
      listEntries(stored, operations),
    );
    for (let count = 0; count < operations; count += 1) {
      const entry = entries[count % entries.length]?.shift();
      if (entry) await layer.queueFieldOperation(entry);
    }
  },

  async fillWithPhotos(photos: number, bytes: number) {
    const [stored] = await layer.readVaultRecords('package');
    const place = { projectId: stored?.project.id ?? '', objectId: stored?.objects[0]?.id ?? '' };
    const picture = new Uint8Array(bytes);
    for (let count = 0; count < photos; count += 1) await queueOriginal(layer, place, picture);
  },

  /** Checks some of the reserved checklist items, and stores each operation again with the plain code. */
  async compareWrites(start: number, count: number): Promise<Times> {
    const times: Times = { layer: [], plain: [] };
    const [stored] = await layer.readVaultRecords('package');
    const database = await openPlainDatabase('plain');
    for (const tick of stored ? listTicks(stored).slice(start, start + count) : []) {
      const entry = tick(true);
      const begin = performance.now();
      const queued = await layer.queueFieldOperation(entry);
      const middle = performance.now();
      if (!queued) throw new Error('Nothing was queued');
      await writePlainly(database, layer.requireVault(), queued);
      times.plain.push(performance.now() - middle);
      times.layer.push(middle - begin);
    }
    database.close();
    return times;
  },

  /** Measures the first read after a start, and a further one. */
  async timeReading() {
    await layer.openDeviceVault();
    const start = performance.now();
    await layer.listOperations();
    const first = performance.now() - start;
    // A single read is too short for the browser's clock.
    for (let count = 0; count < 100; count += 1) await layer.listOperations();
    return { first, further: (performance.now() - start - first) / 100 };
  },

  async timePlainReading() {
    await layer.openDeviceVault();
    const database = await openPlainDatabase(VAULT_DB_NAME);
    const start = performance.now();
    const operations = await readPlainly(database, layer.requireVault());
    const time = performance.now() - start;
    if (JSON.stringify(operations) !== JSON.stringify(await layer.listOperations())) {
      throw new Error('The plain loop has read something else');
    }
    return time;
  },

  async timeDelivery() {
    const begin = performance.now();
    await layer.runSync(true);
    const time = performance.now() - begin;
    const operations = await layer.listOperations();
    if (operations.some(({ syncStatus }) => syncStatus !== 'SYNCED'))
      throw new Error('Not all was delivered');
    return time;
  },

  async timeBareRequests(requests: readonly SentRequest[]) {
    const headers = { 'Content-Type': 'application/json', 'X-CSRF-Token': getCsrfToken() };
    const begin = performance.now();
    for (const { path, method, body } of requests) {
      const answer = await fetch(path, { method, headers, body });
      if (!answer.ok) throw new Error(`${method} ${path}: ${answer.status}`);
      await answer.json();
    }
    return performance.now() - begin;
  },

  async compareOverlay(operations: number, packageBytes: number): Promise<Times> {
    const [stored] = await layer.readVaultRecords('package');
    if (!stored) throw new Error('There is no package');
    return compareOverlay(stored, (await layer.listOperations()).slice(0, operations), packageBytes);
  },
};

declare global {
  interface Window {
    offlineMeasures: typeof measures;
  }
}
window.offlineMeasures = measures;

/** Lists entries that check open items, followed by comments once no open item is left. */
function listEntries(stored: StoredPackage, count: number): FieldOperationRequest[] {
  const ticks = listTicks(stored).slice(measuredItems, measuredItems + count);
  const comments = Array.from({ length: count - ticks.length }, (_, number): FieldOperationRequest => {
    const object = stored.objects[number % stored.objects.length];
    return {
      projectId: stored.project.id,
      objectId: object?.id ?? '',
      objectType: object?.kind ?? 'Kvz',
      operationType: 'COMMENT',
      payload: { text: `Entry ${number}` },
      baseVersion: 0,
    };
  });
  return [...ticks.map((tick) => tick(true)), ...comments];
}
