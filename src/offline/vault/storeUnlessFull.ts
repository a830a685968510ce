import { isOfflineError } from '../offlineError.ts';

/**
 * For writes other than the crew's own work. Returns false if the disk is full, so that the caller can continue
 * without the write: delivered photos free up space later.
 */
export async function storeUnlessFull(store: () => Promise<unknown>): Promise<boolean> {
  try {
    await store();
    return true;
  } catch (error) {
    if (!isOfflineError(error, 'OFFLINE_QUOTA')) throw error;
    return false;
  }
}
