import type { OfflineWindow } from '../offlineTypes.ts';

type Locks = OfflineWindow['locks'];

/** Holds a Web Lock until the returned function is called or the window closes. Undefined if unsupported. */
export function holdWindowLock(locks: Locks, name: string): Promise<(() => void) | undefined> {
  return new Promise((resolve) => {
    const hold = () => new Promise<void>((letGo) => resolve(letGo));
    // Some browsers offer Web Locks but refuse the request.
    if (locks) locks.request(name, hold).catch(() => resolve(undefined));
    else resolve(undefined);
  });
}

/** Whether any window still holds the lock; true if that can't be determined. */
export async function isWindowLockHeld(locks: Locks, name: string): Promise<boolean> {
  // Shared mode, so that two windows checking at the same time don't mistake each other for the holder.
  const asking = locks?.request(name, { ifAvailable: true, mode: 'shared' }, (lock) => lock === null);
  return (await asking?.catch(() => true)) ?? true;
}
