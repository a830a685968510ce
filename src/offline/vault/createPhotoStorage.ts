import { isLostByBrowser, offlineError } from '../offlineError.ts';
import type { StorageService, VaultOperations, VaultSession } from '../offlineTypes.ts';
import { decodeBase64 } from './base64.ts';
import type { VaultAccess } from './createVaultAccess.ts';
import type { VaultBudget } from './createVaultBudget.ts';
import type { RecordWrite, VaultRecords } from './createVaultRecords.ts';
import { openRecordValue } from './sealRecord.ts';
import { checkPhotoBudget } from './vaultSpace.ts';

export interface PhotoStorage
  extends Pick<
    VaultOperations,
    'readPhotoData' | 'deletePhotoData' | 'countPhotoBytes' | 'checkPhotoBudget' | 'requestPersistentStorage'
  > {
  readonly readPhotoBytes: (session: VaultSession, operationId: string) => Promise<Uint8Array<ArrayBuffer>>;
  /** Asks the browser, once and in the background, not to evict unsent work when storage runs low. */
  readonly keepStorage: () => void;
}

/** Reads an image only when it is needed and never caches it, to limit memory use. */
export function createPhotoStorage(
  access: VaultAccess,
  records: VaultRecords,
  budget: VaultBudget,
  storageManager: StorageService | undefined,
): PhotoStorage {
  let isAskedToKeep = false;

  async function readPhoto(session: VaultSession, operationId: string, thumbnail: boolean): Promise<string> {
    const record = await records
      .read(session, thumbnail ? 'photoThumb' : 'photo', operationId)
      .catch((error) => {
        throw isLostByBrowser(error) ? offlineError('OFFLINE_CORRUPT', error) : error;
      });
    if (!record) throw offlineError('PHOTO_LOCAL_MISSING');
    const value = await openRecordValue(session, record);
    access.assertVaultKey(session);
    return (value as { data: string }).data; // Safe: decryption verifies the record's kind.
  }

  async function requestPersistentStorage(): Promise<boolean> {
    try {
      return (await storageManager?.persist?.()) ?? false;
    } catch {
      return false; // An error counts as "not persistent".
    }
  }

  return {
    readPhotoData: (operationId, thumbnail = false) =>
      readPhoto(access.requireVault(), operationId, thumbnail),
    readPhotoBytes: async (session, operationId) => {
      const text = await readPhoto(session, operationId, false);
      try {
        return decodeBase64(text);
      } catch (error) {
        throw offlineError('OFFLINE_CORRUPT', error);
      }
    },
    deletePhotoData: async (operationId) => {
      await records.write(access.requireVault(), photoDeletions(operationId));
    },
    countPhotoBytes: () => budget.countPhotoBytes(access.requireVault()),
    checkPhotoBudget: (request) => checkPhotoBudget(request, storageManager),
    requestPersistentStorage,
    keepStorage: () => {
      if (isAskedToKeep) return;
      isAskedToKeep = true;
      void requestPersistentStorage();
    },
  };
}

export function photoDeletions(operationId: string): RecordWrite[] {
  return [
    { kind: 'photo', id: operationId },
    { kind: 'photoThumb', id: operationId },
  ];
}
