import type { User } from '../../core/contracts/accounts.ts';
import type { OfflineIdentity } from '../offlineTypes.ts';

const IDENTITY_LEASE_MS = 7 * 86_400_000;
/** A device's clock may run this far behind the server's. */
const CLOCK_TOLERANCE_MS = 60_000;
/** What a lease that only seems to have expired gives as its cause. */
export const CLOCK_BEHIND = 'CLOCK_BEHIND';

/** What lets a confirmed user go on working without the server. */
export function buildIdentity(user: User, now: number): OfflineIdentity {
  const { id, name, role, languageMode, login, organizationId, organizationName } = user;
  const verifiedAt = user.offlineVerifiedAt ?? now;
  const copied = { id, name, role, languageMode, login, organizationId, organizationName };
  return { ...copied, verifiedAt, expiresAt: verifiedAt + IDENTITY_LEASE_MS };
}

/** Setting the clock back doesn't prolong a lease. */
export function isLeaseValid({ verifiedAt, expiresAt }: OfflineIdentity, now: number): boolean {
  return now <= expiresAt && !isClockBehind(verifiedAt, now);
}

/** Whether the device's clock shows a time at which the server had yet to vouch for the user. */
export function isClockBehind(verifiedAt: number, now: number): boolean {
  return now + CLOCK_TOLERANCE_MS < verifiedAt;
}

/** Whether the user whom the server has vouched for just now would be locked out as soon as it is away. */
export function isClockWrong(user: User, now: number): boolean {
  return !isLeaseValid(buildIdentity(user, now), now);
}
