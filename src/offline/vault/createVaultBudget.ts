import { offlineError } from '../offlineError.ts';
import type { QueuedOperation, VaultKind, VaultRecord, VaultSession } from '../offlineTypes.ts';
import type { RecordShelf } from './createRecordShelf.ts';
import type { VaultRecords } from './createVaultRecords.ts';
import { idOfKey, isPhotoKind, recordKey, sealedBytes } from './sealRecord.ts';
import { hasRoom, PACKAGE_QUOTA_BYTES, type StoredBytes, VAULT_DATA_QUOTA_BYTES } from './vaultSpace.ts';

export interface VaultBudget {
  /** Fails with "OFFLINE_QUOTA" when the user's records have no room for these. */
  readonly assertRoom: (session: VaultSession, records: readonly VaultRecord[]) => Promise<void>;
  /** By how much a record is larger than the one it replaces. */
  readonly readGrowth: (session: VaultSession, record: VaultRecord) => Promise<number>;
  readonly countPhotoBytes: (session: VaultSession) => Promise<number>;
}

const SMALL_KINDS: readonly VaultKind[] = ['identity', 'sync', 'preparation', 'settings', 'preferences'];
const THUMBNAILS_AT_ONCE = 20;

/**
 * Judges whether a write fits, by sums that are kept and not read: a tick costs the same beside 250 MiB of photos.
 * Two windows can't pass a budget together, since all that makes the queue grow also takes a number of the local
 * sequence, and whoever loses that number counts anew.
 */
export function createVaultBudget(
  records: VaultRecords,
  operations: RecordShelf<QueuedOperation>,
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
      // Within its own part a small write needn't know how much the packages fill.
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
      // Reading them is enough.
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

  /** The operation tells the size of its image, so that the image itself isn't read. */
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

/** The image as base64 text inside the record's JSON. */
function storedPhotoBytes(imageBytes: number): number {
  return sealedBytes('{"data":""}'.length + Math.ceil(imageBytes / 3) * 4);
}
