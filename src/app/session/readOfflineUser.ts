import type { User } from '../../core/contracts/accounts.ts';
import { isLeaseValid } from '../../offline/accounts/identityLease.ts';
import type { OfflineIdentity } from '../../offline/offlineTypes.ts';

/** Returns the user who may work without the server: the user of the open vault, while the lease is valid. */
export function readOfflineUser(
  identity: OfflineIdentity | undefined,
  vaultUserId: string,
  now: number,
): User | undefined {
  if (!identity || identity.id !== vaultUserId || !isLeaseValid(identity, now)) return undefined;
  const { verifiedAt, expiresAt, ...known } = identity;
  return { ...known, email: null, mustChangePassword: false };
}
