import { offlineError } from '../offlineError.ts';
import type { VaultKind, VaultRecord, VaultSession } from '../offlineTypes.ts';
import { decodeBase64, encodeBase64 } from './base64.ts';
import { PHOTO_RECORD_MAX_BYTES, VAULT_DATA_QUOTA_BYTES } from './vaultSpace.ts';
import { writeJson } from './writeJson.ts';

/** The members that are authenticated together with the content, so that records can't be swapped. */
export type RecordHeader = Pick<VaultRecord, 'key' | 'userId' | 'kind' | 'revision' | 'sequence'>;

export const IV_BYTES = 12;
const IV_CHARACTERS = 16;
const TAG_BYTES = 16;

const encoder = new TextEncoder();
const decoder = new TextDecoder();

export function recordKey(kind: VaultKind, userId: string, id: string): string {
  return `${kind}|${userId}|${id}`;
}

export function kindOfKey(key: string): string {
  return key.slice(0, key.indexOf('|'));
}

export function idOfKey(key: string): string {
  return key.slice(key.lastIndexOf('|') + 1);
}

export function isPhotoKind(kind: VaultKind): boolean {
  return kind === 'photo' || kind === 'photoThumb';
}

/** Encrypts a record's value with the session's key. */
export async function sealRecord(
  session: VaultSession,
  header: RecordHeader,
  value: object,
): Promise<VaultRecord> {
  const iv = crypto.getRandomValues(new Uint8Array(IV_BYTES));
  const algorithm = { name: 'AES-GCM', iv, additionalData: authenticatedData(header) };
  const cipher = new Uint8Array(await crypto.subtle.encrypt(algorithm, session.key, writeJson(value)));
  return { ...header, iv: encodeBase64(iv), cipher: encodeBase64(cipher), bytes: cipher.length };
}

/** Decrypts a record's value. Throws "OFFLINE_CORRUPT" if the value or the header has been tampered with. */
export async function openRecordValue(session: VaultSession, record: VaultRecord): Promise<unknown> {
  if (record.userId !== session.userId || !isWellFormed(record)) throw offlineError('OFFLINE_CORRUPT');
  try {
    const iv = decodeBase64(record.iv);
    const algorithm = { name: 'AES-GCM', iv, additionalData: authenticatedData(record) };
    const text = await crypto.subtle.decrypt(algorithm, session.key, decodeBase64(record.cipher));
    return JSON.parse(decoder.decode(text));
  } catch (error) {
    throw offlineError('OFFLINE_CORRUPT', error);
  }
}

/** The `bytes` of a record whose value has this many bytes as JSON. */
export function sealedBytes(textBytes: number): number {
  return textBytes + TAG_BYTES;
}

function authenticatedData({ key, userId, kind, revision, sequence }: RecordHeader): Uint8Array<ArrayBuffer> {
  // The members are in alphabetical order, which is part of the stored format.
  return encoder.encode(JSON.stringify({ format: 1, key, kind, revision, sequence, userId }));
}

function isWellFormed({ kind, revision, bytes, iv, cipher }: VaultRecord): boolean {
  const limit = isPhotoKind(kind) ? PHOTO_RECORD_MAX_BYTES : VAULT_DATA_QUOTA_BYTES;
  return (
    Number.isSafeInteger(revision) &&
    Number.isSafeInteger(bytes) &&
    bytes >= 0 &&
    bytes <= limit &&
    typeof iv === 'string' &&
    iv.length === IV_CHARACTERS &&
    typeof cipher === 'string' &&
    cipher.length <= 1.5 * limit
  );
}
