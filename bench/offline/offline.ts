import { openDevice } from '../../dev/offline/openDevice.ts';
import type { FieldOperationRequest, QueuedOperation, StoredPackage } from '../../src/offline/offlineTypes.ts';
import { snapshotIssuedAt } from '../../src/offline/snapshotIssuedAt.ts';
import { openPlainDatabase, readPlainly, writePlainly } from './plainQueue.ts';

const device = openDevice();
const { layer } = device;
let ticks: FieldOperationRequest[] = [];
let made = 0;
let plain: IDBDatabase;

const W = window as any;
W.device = device;
W.start = async (project: string) => {
  const user = await device.signIn('crew1', 'fibre-to-the-home');
  const id = await device.takeAlong(project);
  const stored = await layer.readVaultRecord('package', id) as StoredPackage;
  ticks = stored.snapshots.flatMap(({ id: objectId, data: { checklist = [] } }) => checklist.flatMap(({ item, version: baseVersion }) => !item || item.code === 'CASSETTES' ? [] : [{
    projectId: id, objectId, objectType: 'Kvz' as const, operationType: 'KVZ_CHECKLIST' as const, payload: { code: item.code, completed: false }, baseVersion, snapshotAt: snapshotIssuedAt(stored, { objectId }) }]));
  plain = W.plain = await openPlainDatabase('plain');
  return [user.id, ticks.length];
};
const tick = () => {
  const request = ticks[made % ticks.length];
  const completed = Math.floor(made / ticks.length) % 2 === 0;
  made++;
  return layer.queueFieldOperation({ ...request!, payload: { ...request!.payload, completed } });
};
W.fill = async (n: number) => { for (let i = 0; i < n; i += 50) await Promise.all(Array.from({ length: Math.min(50, n - i) }, tick)); return (await layer.listOperations()).length; };
W.tick = tick; W.writePlainly = writePlainly;
W.photos = async (n: number) => {
  const [some] = ticks;
  for (let i = 0; i < n; i++) {
    const data = 'A'.repeat(1024 * 1024 / 3 * 4 | 0);
    await layer.enqueueOperation({ schemaVersion: 1, operationId: crypto.randomUUID(), userId: layer.getVaultUserId(), projectId: some!.projectId, objectId: some!.objectId, objectType: 'Kvz', baseVersion: 0, createdAt: new Date().toISOString(), dependsOn: [], operationType: 'PHOTO_UPLOAD', payload: { taskId: some!.objectId, scope: { type: 'GENERAL' }, comment: '', capturedAt: null, timeSource: 'GALLERY', gps: null, mime: 'image/jpeg', byteSize: 1024 * 1024, width: 10, height: 10, sha256: 'a'.repeat(64), watermarkVersion: 0 } } as any, [], { data, thumb: 'AAAA' });
  }
  return (await layer.countPhotoBytes()) / 2 ** 20;
};
W.write = async (n: number) => {
  const ours = [], theirs = [];
  for (let i = 0; i < n; i++) {
    const a = performance.now();
    const item = await tick() as QueuedOperation;
    const b = performance.now();
    await writePlainly(plain, layer.requireVault(), item);
    const c = performance.now();
    ours.push(b - a); theirs.push(c - b);
  }
  return [ours, theirs];
};
W.read = async () => {
  const a = performance.now();
  const l = await layer.listOperations();
  const b = performance.now();
  await layer.listOperations();
  return [b - a, performance.now() - b, l.length];
};
W.plainRead = async () => {
  const db = await openPlainDatabase('nrv-offline');
  const s = layer.requireVault();
  const a = performance.now();
  const l = await readPlainly(db, s);
  return [performance.now() - a, l.length];
};
