import { isOfflineError } from '../offlineError.ts';

/**
 * For what isn't the crew's own work. On a full disk the step goes on without it, since delivered photos make room again.
 * False when nothing could be stored.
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
