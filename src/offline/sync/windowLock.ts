import type { OfflineWindow } from '../offlineTypes.ts';

type Locks = OfflineWindow['locks'];

/** Holds a lock that ends with this window at the latest, and gives the way to let go. None where there are no locks. */
export function holdWindowLock(locks: Locks, name: string): Promise<(() => void) | undefined> {
  return new Promise((resolve) => {
    const hold = () => new Promise<void>((letGo) => resolve(letGo));
    // A browser may offer locks and refuse them.
    if (locks) locks.request(name, hold).catch(() => resolve(undefined));
    else resolve(undefined);
  });
}

/** Whether some window still holds the lock. Where that can't be told it counts as held. */
export async function isWindowLockHeld(locks: Locks, name: string): Promise<boolean> {
  // Shared, so that two windows that ask at once don't take each other for the holder.
  const asking = locks?.request(name, { ifAvailable: true, mode: 'shared' }, (lock) => lock === null);
  return (await asking?.catch(() => true)) ?? true;
}
