import { offlineError } from '../offlineError.ts';
import type { OfflineWindow, VaultSession } from '../offlineTypes.ts';
import { startRepeating } from '../startRepeating.ts';
import type { LeaseEntry, VaultDatabase } from '../vault/createVaultDatabase.ts';
import { storeUnlessFull } from '../vault/storeUnlessFull.ts';
import { isStillAhead } from './isStillAhead.ts';
import { holdWindowLock, isWindowLockHeld } from './windowLock.ts';

const LEASE_MS = 30_000;
const RENEWAL_MS = 10_000;

interface LeaseTransaction {
  readonly objectStore: (name: 'leases') => {
    readonly get: (id: string) => Promise<LeaseEntry | undefined>;
    readonly put: (entry: LeaseEntry) => Promise<unknown>;
    readonly delete: (id: string) => Promise<void>;
  };
}

/** The exclusive right to deliver a user's queue, held by one window at a time. */
export interface SyncLease {
  /** Renews the lease within a transaction. Throws "OFFLINE_SYNC_BUSY" if another window has taken it over. */
  readonly renewIn: (transaction: LeaseTransaction) => Promise<void>;
  readonly renew: () => Promise<void>;
  /** Whether the lease has expired since its last renewal, so that another window may have taken it over. */
  readonly hasRunOut: () => boolean;
}

export type HoldSyncLease = <Result>(
  session: VaultSession,
  task: (lease: SyncLease) => Promise<Result>,
) => Promise<Result>;

/**
 * Runs tasks under the lease. Throws "OFFLINE_SYNC_BUSY" if another window holds it. A Web Lock frees the lease as
 * soon as its window is closed or reloaded. Without Web Locks, or if the window is suspended, the lease expires 30
 * seconds after its last renewal.
 */
export function createSyncLease(
  database: VaultDatabase,
  { clock, locks }: Pick<OfflineWindow, 'clock' | 'locks'>,
): HoldSyncLease {
  async function holdSyncLease<Result>(
    session: VaultSession,
    task: (lease: SyncLease) => Promise<Result>,
  ): Promise<Result> {
    const token = crypto.randomUUID();
    const letGo = await holdWindowLock(locks, lockOf(token));
    try {
      return await holdAs({ id: `sync:${session.userId}`, token, hasLock: letGo !== undefined }, task);
    } finally {
      letGo?.();
    }
  }

  async function holdAs<Result>(
    holder: Omit<LeaseEntry, 'until'>,
    task: (lease: SyncLease) => Promise<Result>,
  ): Promise<Result> {
    const { id, token } = holder;
    // Relaxed durability, since losing the lease in a power failure does no harm.
    const run = (body: (transaction: LeaseTransaction) => Promise<void>) =>
      database.runVaultTransaction(['leases'], 'readwrite', body, 'relaxed');
    let until = 0;
    const prolong = async (transaction: LeaseTransaction) => {
      until = clock.now() + LEASE_MS;
      await transaction.objectStore('leases').put({ ...holder, until });
    };
    let other: LeaseEntry | undefined;
    const take = (goneToken?: string) =>
      storeUnlessFull(() =>
        run(async (transaction) => {
          const held = await transaction.objectStore('leases').get(id);
          const isHeld = held?.token !== goneToken && isStillAhead(held?.until ?? 0, clock.now(), LEASE_MS);
          other = isHeld ? held : undefined;
          if (!isHeld) await prolong(transaction);
        }),
      );

    let isStored = await take();
    if (other?.hasLock && !(await isWindowLockHeld(locks, lockOf(other.token)))) {
      isStored = await take(other.token);
    }
    if (other) throw offlineError('OFFLINE_SYNC_BUSY');

    const lease: SyncLease = {
      renewIn: async (transaction) => {
        // The disk was full, so the lease isn't stored and two windows may deliver at once. That is safe: the
        // server applies each operation only once.
        if (!isStored) return;
        const held = await transaction.objectStore('leases').get(id);
        if (held?.token !== token) throw offlineError('OFFLINE_SYNC_BUSY');
        await prolong(transaction);
      },
      renew: () => run(lease.renewIn),
      hasRunOut: () => isStored && !isStillAhead(until, clock.now(), LEASE_MS),
    };
    const stopRenewing = startRepeating(clock, RENEWAL_MS, () => {
      lease.renew().catch(() => {}); // The task itself detects a lost lease.
    });
    try {
      return await task(lease);
    } finally {
      stopRenewing();
      await run(async (transaction) => {
        const leases = transaction.objectStore('leases');
        if ((await leases.get(id))?.token === token) await leases.delete(id);
      }).catch(() => {}); // The lease expires soon anyway.
    }
  }

  return holdSyncLease;
}

function lockOf(token: string): string {
  return `sync:${token}`;
}
