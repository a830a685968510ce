import { parseOperationWire } from '../../src/core/contracts/operations.ts';
import { browserWindow } from '../../src/offline/browserWindow.ts';
import type { QueuedOperation, VaultRecord, VaultSession } from '../../src/offline/offlineTypes.ts';
import { decodeBase64, encodeBase64 } from '../../src/offline/vault/base64.ts';
import { createVaultAccess } from '../../src/offline/vault/createVaultAccess.ts';
import { createVaultDatabase } from '../../src/offline/vault/createVaultDatabase.ts';

// What the offline layer is compared with: the same records in the same stores, read and written with plain browser
// APIs. Nothing is cached in memory. Each operation is validated when written and read, as in any queue.

const encoder = new TextEncoder();
const decoder = new TextDecoder();

/** Opens a database with the same stores and indexes as the offline layer's. */
export async function openPlainDatabase(name: string): Promise<IDBDatabase> {
  const maker = createVaultDatabase(
    { ...browserWindow, databaseName: name },
    createVaultAccess(browserWindow),
  );
  await maker.runVaultTransaction(['meta'], 'readonly', () => {});
  maker.close();
  return await answerOf(indexedDB.open(name));
}

/** Assigns the next sequence number to the operation and stores both durably. */
export async function writePlainly(
  database: IDBDatabase,
  { key, userId }: VaultSession,
  operation: QueuedOperation,
): Promise<void> {
  const id = `seq:${userId}`;
  const last = await answerOf(database.transaction('meta').objectStore('meta').get(id));
  const sequence = (last?.sequence ?? 0) + 1;

  const wire = parseOperationWire(operation.wire);
  const text = JSON.stringify({ ...operation, wire, localSequence: sequence });
  const recordKey = `operation|${userId}|${operation.wire.operationId}`;
  const header = { key: recordKey, userId, kind: 'operation', revision: 1, sequence } as const;
  const iv = crypto.getRandomValues(new Uint8Array(12));
  const algorithm = { name: 'AES-GCM', iv, additionalData: authenticate(header) };
  const cipher = new Uint8Array(await crypto.subtle.encrypt(algorithm, key, encoder.encode(text)));
  const record = { ...header, iv: encodeBase64(iv), cipher: encodeBase64(cipher), bytes: cipher.length };

  const transaction = database.transaction(['records', 'meta'], 'readwrite', { durability: 'strict' });
  transaction.objectStore('records').add(record);
  transaction.objectStore('meta').put({ id, sequence });
  await new Promise((resolve, reject) => {
    transaction.oncomplete = resolve;
    transaction.onabort = () => reject(transaction.error);
  });
}

/** Returns the whole queue, ordered by `localSequence`. */
export async function readPlainly(
  database: IDBDatabase,
  { key, userId }: VaultSession,
): Promise<QueuedOperation[]> {
  const index = database.transaction('records').objectStore('records').index('userKind');
  const records: VaultRecord[] = await answerOf(index.getAll([userId, 'operation']));
  const operations = await Promise.all(
    records.map(async (record): Promise<QueuedOperation> => {
      const iv = decodeBase64(record.iv);
      const algorithm = { name: 'AES-GCM', iv, additionalData: authenticate(record) };
      const text = await crypto.subtle.decrypt(algorithm, key, decodeBase64(record.cipher));
      const operation: QueuedOperation = JSON.parse(decoder.decode(text));
      return { ...operation, wire: parseOperationWire(operation.wire) };
    }),
  );
  return operations.sort((a, b) => a.localSequence - b.localSequence);
}

function authenticate({
  key,
  kind,
  revision,
  sequence,
  userId,
}: Omit<VaultRecord, 'iv' | 'cipher' | 'bytes'>) {
  return encoder.encode(JSON.stringify({ format: 1, key, kind, revision, sequence, userId }));
}

function answerOf<Result>(request: IDBRequest<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}
