import type { OfflineLayer } from '../offlineTypes.ts';

type TabStorage = Pick<Storage, 'length' | 'key' | 'removeItem'>;

interface Dependencies {
  readonly layer: Pick<OfflineLayer, 'lockVault' | 'getVaultUserId' | 'events'>;
  /** Called on every use, since browsers that block storage throw on access. */
  readonly getTabStorage: () => TabStorage;
}

/** Caches the signed-in user's last successful server answers in memory. */
export function createWorkCache({ layer, getTabStorage }: Dependencies) {
  const entries = new Map<string, { readonly userId: string; readonly value: unknown }>();
  let owner = '';

  /**
   * Clears the cache at sign-in and sign-out. Also locks the vault in all windows and dispatches
   * "nrv:work-cache-cleared".
   */
  function clearWorkCache(): void {
    entries.clear();
    layer.lockVault(true);
    removeTabEntries(getTabStorage);
    owner = '';
    layer.events.dispatchEvent(new Event('nrv:work-cache-cleared'));
  }

  /** Sets the user confirmed by the server. Returns true if the data belonged to another user and was cleared. */
  function setWorkCacheUser(userId: string): boolean {
    const hasChanged = [owner, layer.getVaultUserId()].some((known) => known !== '' && known !== userId);
    if (hasChanged) clearWorkCache();
    owner = userId;
    return hasChanged;
  }

  function readWorkCache(key: string, userId: string): unknown {
    const entry = entries.get(key);
    return entry?.userId === userId ? entry.value : undefined;
  }

  function writeWorkCache(key: string, userId: string, value: unknown): true {
    entries.set(key, { userId, value });
    return true;
  }

  /** Removes a single cached answer. Work stored on the device stays. */
  function forgetWork(key: string): void {
    entries.delete(key);
  }

  return { clearWorkCache, setWorkCacheUser, readWorkCache, writeWorkCache, forgetWork };
}

/**
 * Removes what older builds stored in the tab, except for unsent checklist items, which the queue still has to
 * import.
 */
function removeTabEntries(getTabStorage: () => TabStorage): void {
  try {
    const storage = getTabStorage();
    const keys = Array.from({ length: storage.length }, (_, index) => storage.key(index) ?? '');
    for (const key of keys) {
      if (key.startsWith('nrv.work.') && !key.startsWith('nrv.work.queue.')) storage.removeItem(key);
    }
  } catch {
    // Blocked storage contains nothing that the application could show.
  }
}
