import { offlineError } from '../offlineError.ts';
import type { OfflineClock, VaultSession } from '../offlineTypes.ts';
import { startRepeating } from '../startRepeating.ts';
import type { LeaseEntry, VaultDatabase } from '../vault/createVaultDatabase.ts';
import { storeUnlessFull } from '../vault/storeUnlessFull.ts';
import { isStillAhead } from './isStillAhead.ts';

const LEASE_MS = 30_000;
const RENEWAL_MS = 10_000;

/** The part of a transaction that a lease needs. */
interface LeaseTransaction {
  readonly objectStore: (name: 'leases') => {
    readonly get: (id: string) => Promise<LeaseEntry | undefined>;
    readonly put: (entry: LeaseEntry) => Promise<unknown>;
    readonly delete: (id: string) => Promise<void>;
  };
}

/** The right to deliver a user's queue, held by one window at a time. */
export interface SyncLease {
  /** Prolongs the lease within a transaction. "OFFLINE_SYNC_BUSY" when another window has taken it over. */
  readonly renewIn: (transaction: LeaseTransaction) => Promise<void>;
  readonly renew: () => Promise<void>;
  /** True when so much time has passed since the last renewal that another window may have taken over. */
  readonly hasRunOut: () => boolean;
}

export type HoldSyncLease = <Result>(
  session: VaultSession,
  task: (lease: SyncLease) => Promise<Result>,
) => Promise<Result>;

/** Runs tasks under the lease. What a closed window leaves behind ends after 30 seconds. */
export function createSyncLease(database: VaultDatabase, clock: OfflineClock): HoldSyncLease {
  return async (session, task) => {
    const id = `sync:${session.userId}`;
    const token = crypto.randomUUID();
    // A lease lost with the power is no loss, so nobody waits for the disk.
    const run = (body: (transaction: LeaseTransaction) => Promise<void>) =>
      database.runVaultTransaction(['leases'], 'readwrite', body, 'relaxed');
    let until = 0;
    const prolong = async (transaction: LeaseTransaction) => {
      until = clock.now() + LEASE_MS;
      await transaction.objectStore('leases').put({ id, token, until });
    };

    const isStored = await storeUnlessFull(() =>
      run(async (transaction) => {
        const held = await transaction.objectStore('leases').get(id);
        if (held && isStillAhead(held.until, clock.now(), LEASE_MS)) throw offlineError('OFFLINE_SYNC_BUSY');
        await prolong(transaction);
      }),
    );

    const lease: SyncLease = {
      renewIn: async (transaction) => {
        // Two windows may then deliver at once. The server takes each operation only once.
        if (!isStored) return;
        const held = await transaction.objectStore('leases').get(id);
        if (held?.token !== token) throw offlineError('OFFLINE_SYNC_BUSY');
        await prolong(transaction);
      },
      renew: () => run(lease.renewIn),
      hasRunOut: () => isStored && !isStillAhead(until, clock.now(), LEASE_MS),
    };
    const stopRenewing = startRepeating(clock, RENEWAL_MS, () => {
      lease.renew().catch(() => {}); // Whoever works under the lease finds out by himself.
    });
    try {
      return await task(lease);
    } finally {
      stopRenewing();
      await run(async (transaction) => {
        const leases = transaction.objectStore('leases');
        if ((await leases.get(id))?.token === token) await leases.delete(id);
      }).catch(() => {}); // It ends by itself soon.
    }
  };
}
