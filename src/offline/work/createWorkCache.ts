import type { OfflineLayer } from '../offlineTypes.ts';

type TabStorage = Pick<Storage, 'length' | 'key' | 'removeItem'>;

interface Surroundings {
  readonly layer: Pick<OfflineLayer, 'lockVault' | 'getVaultUserId' | 'events'>;
  /** Asked for at each use: a browser may refuse the storage itself. */
  readonly getTabStorage: () => TabStorage;
}

/** The last good server answers of one signed-in user, in memory, and the one way to forget that user's work. */
export function createWorkCache({ layer, getTabStorage }: Surroundings) {
  const entries = new Map<string, { readonly userId: string; readonly value: unknown }>();
  let owner = '';

  /** Also locks the vault in every window, and raises "nrv:work-cache-cleared". */
  function clearWorkCache(): void {
    entries.clear();
    layer.lockVault(true);
    removeTabEntries(getTabStorage);
    owner = '';
    layer.events.dispatchEvent(new Event('nrv:work-cache-cleared'));
  }

  /** Takes the user whom the server confirmed. True when it was somebody else's work until now, which is cleared. */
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

  /** One entry alone; the stored work stays. */
  function forgetWork(key: string): void {
    entries.delete(key);
  }

  return { clearWorkCache, setWorkCacheUser, readWorkCache, writeWorkCache, forgetWork };
}

/** All but the unsent ticks of older builds, which the operation queue still takes over. */
function removeTabEntries(getTabStorage: () => TabStorage): void {
  try {
    const storage = getTabStorage();
    const keys = Array.from({ length: storage.length }, (_, index) => storage.key(index) ?? '');
    for (const key of keys) {
      if (key.startsWith('nrv.work.') && !key.startsWith('nrv.work.queue.')) storage.removeItem(key);
    }
  } catch {
    // What can't be reached holds nothing that this application could show.
  }
}
