import { canonicalJson } from '../../src/core/contracts/canonicalJson.ts';
import { decodeBase64, encodeBase64 } from '../../src/offline/base64.ts';
import { createVaultDatabase } from '../../src/offline/createVaultDatabase.ts';
import type { QueuedOperation, VaultRecord, VaultSession } from '../../src/offline/offlineTypes.ts';

// What the offline layer is measured against: the same records in the same stores, written and read by a plain loop of
// the platform's own calls.

const encoder = new TextEncoder();
const decoder = new TextDecoder();

/** Opens a database as the layer has it. */
export async function openPlainDatabase(name: string): Promise<IDBDatabase> {
  const maker = createVaultDatabase({ factory: indexedDB, name, onVersionChange: () => {} });
  await maker.runVaultTransaction(['meta'], 'readonly', () => {});
  maker.close();
  return await answerOf(indexedDB.open(name));
}

/** Gives the operation the next number and stores both. */
export async function writePlainly(
  database: IDBDatabase,
  { key, userId }: VaultSession,
  operation: QueuedOperation,
  known?: number,
): Promise<void> {
  const id = `seq:${userId}`;
  const last = known ? { sequence: known } : await answerOf(database.transaction('meta').objectStore('meta').get(id));
  const sequence = (last?.sequence ?? 0) + 1;

  const text = JSON.stringify({ ...operation, localSequence: sequence });
  const recordKey = `operation|${userId}|${operation.wire.operationId}`;
  const header = { key: recordKey, userId, kind: 'operation', revision: 1, sequence } as const;
  const iv = crypto.getRandomValues(new Uint8Array(12));
  const additionalData = authenticate(header);
  const algorithm = { name: 'AES-GCM', iv, additionalData };
  const cipher = new Uint8Array(
    await crypto.subtle.encrypt(algorithm, key, encoder.encode(text)),
  );
  const record: VaultRecord = { ...header, iv: encodeBase64(iv), cipher: encodeBase64(cipher), bytes: cipher.length };

  const transaction = database.transaction(['records', 'meta'], 'readwrite', { durability: 'strict' });
  transaction.objectStore('records').add(record);
  transaction.objectStore('meta').put({ id, sequence });
  await new Promise((resolve, reject) => {
    transaction.oncomplete = resolve;
    transaction.onabort = () => reject(transaction.error);
  });
}

/** The whole queue in its order. */
export async function readPlainly(
  database: IDBDatabase,
  { key, userId }: VaultSession,
): Promise<QueuedOperation[]> {
  const index = database.transaction('records').objectStore('records').index('userKind');
  const records: VaultRecord[] = await answerOf(index.getAll([userId, 'operation']));
  const operations = await Promise.all(
    records.map(async ({ iv, cipher, bytes, ...header }): Promise<QueuedOperation> => {
      const additionalData = authenticate(header);
      const algorithm = { name: 'AES-GCM', iv: decodeBase64(iv), additionalData };
      const text = await crypto.subtle.decrypt(algorithm, key, decodeBase64(cipher));
      return JSON.parse(decoder.decode(text));
    }),
  );
  return operations.sort((a, b) => a.localSequence - b.localSequence);
}

function answerOf<Result>(request: IDBRequest<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}

function authenticate({ key, kind, revision, sequence, userId }: any) {
  return encoder.encode(JSON.stringify({ format: 1, key, kind, revision, sequence, userId }));
}
