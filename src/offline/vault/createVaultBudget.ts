import { offlineError } from '../offlineError.ts';
import type { QueuedOperation, VaultKind, VaultRecord, VaultSession } from '../offlineTypes.ts';
import type { RecordCache } from './createRecordCache.ts';
import type { VaultRecords } from './createVaultRecords.ts';
import { idOfKey, isPhotoKind, recordKey, sealedBytes } from './sealRecord.ts';
import { hasRoom, PACKAGE_QUOTA_BYTES, type StoredBytes, VAULT_DATA_QUOTA_BYTES } from './vaultSpace.ts';

export interface VaultBudget {
  /** Throws "OFFLINE_QUOTA" if the records exceed the user's budget. */
  readonly assertRoom: (session: VaultSession, records: readonly VaultRecord[]) => Promise<void>;
  /** By how many bytes a record is larger than the one it replaces. */
  readonly readGrowth: (session: VaultSession, record: VaultRecord) => Promise<number>;
  readonly countPhotoBytes: (session: VaultSession) => Promise<number>;
}

const SMALL_KINDS: readonly VaultKind[] = ['identity', 'sync', 'preparation', 'settings', 'preferences'];
const THUMBNAILS_AT_ONCE = 20;

/**
 * Checks writes against the storage budget by means of cached totals, so that the amount stored doesn't slow them
 * down. Two windows can't exceed it together by queueing at the same time: each new operation takes a sequence
 * number, and the window that loses the race for a number checks again.
 */
export function createVaultBudget(
  records: VaultRecords,
  operations: RecordCache<QueuedOperation>,
): VaultBudget {
  const { sizes } = records;

  async function assertRoom(session: VaultSession, newRecords: readonly VaultRecord[]): Promise<void> {
    const growth = { package: 0, photo: 0, operation: 0 };
    for (const record of newRecords) {
      growth[budgetOf(record.kind)] += await readGrowth(session, record);
    }
    if (growth.photo > 0) {
      assertFits('photo', growth.photo, { photos: await countPhotoBytes(session) });
    }
    if (growth.package > 0) {
      const [packages, otherData] = [await sumPackages(session), await sumOtherData(session)];
      assertFits('package', growth.package, { packages, otherData });
    }
    if (growth.operation > 0) {
      const otherData = await sumOtherData(session);
      // A small write that fits into the part reserved for it doesn't need the size of the packages.
      const isSafe = otherData + growth.operation <= VAULT_DATA_QUOTA_BYTES - PACKAGE_QUOTA_BYTES;
      if (!isSafe) {
        assertFits('operation', growth.operation, { packages: await sumPackages(session), otherData });
      }
    }
  }

  async function readGrowth(
    session: VaultSession,
    { kind, key, revision, bytes }: VaultRecord,
  ): Promise<number> {
    if (revision === 1) return bytes;
    if (!sizes.isKnown(key)) await records.read(session, kind, idOfKey(key));
    return bytes - sizes.get(key);
  }

  async function sumOtherData(session: VaultSession): Promise<number> {
    const kinds: VaultKind[] = ['operation', ...SMALL_KINDS];
    for (const kind of kinds) await learnSizes(session, kind, 1000);
    return kinds.reduce((sum, kind) => sum + sizes.sum(kind), 0);
  }

  async function sumPackages(session: VaultSession): Promise<number> {
    await learnSizes(session, 'package', 1);
    return sizes.sum('package');
  }

  async function learnSizes(session: VaultSession, kind: VaultKind, blockSize: number): Promise<void> {
    if (sizes.isWhole(kind)) return;
    for await (const _block of records.readBlocks(session, kind, blockSize)) {
      // `readBlocks` learns the sizes.
    }
  }

  async function countPhotoBytes(session: VaultSession): Promise<number> {
    await learnSizes(session, 'photoThumb', THUMBNAILS_AT_ONCE);
    if (!sizes.isWhole('photo')) {
      const markWhole = sizes.startLearning('photo');
      for (const id of await records.listIds(session, 'photo')) await learnPhotoSize(session, id);
      markWhole();
    }
    return sizes.sum('photo') + sizes.sum('photoThumb');
  }

  /** Takes the size from the operation, so that the image itself needn't be read. */
  async function learnPhotoSize(session: VaultSession, id: string): Promise<void> {
    const key = recordKey('photo', session.userId, id);
    if (sizes.isKnown(key)) return;
    const wire = (await operations.read(session, id))?.value?.wire;
    if (wire?.operationType === 'PHOTO_UPLOAD') sizes.learn(key, storedPhotoBytes(wire.payload.byteSize));
    else await records.read(session, 'photo', id);
  }

  return { assertRoom, readGrowth, countPhotoBytes };
}

function assertFits(kind: VaultKind, growth: number, stored: Partial<StoredBytes>): void {
  if (!hasRoom(kind, growth, { packages: 0, otherData: 0, photos: 0, ...stored })) {
    throw offlineError('OFFLINE_QUOTA');
  }
}

function budgetOf(kind: VaultKind): 'package' | 'photo' | 'operation' {
  if (isPhotoKind(kind)) return 'photo';
  return kind === 'package' ? 'package' : 'operation';
}

/** The size of a stored image: base64 text inside the record's JSON. */
function storedPhotoBytes(imageBytes: number): number {
  return sealedBytes('{"data":""}'.length + Math.ceil(imageBytes / 3) * 4);
}
