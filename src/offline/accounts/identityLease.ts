import type { User } from '../../core/contracts/accounts.ts';
import type { OfflineIdentity } from '../offlineTypes.ts';

const IDENTITY_LEASE_MS = 7 * 86_400_000;
/** How far the device's clock may be behind the server's. */
const CLOCK_TOLERANCE_MS = 60_000;
/** How far the device's clock may be ahead. Downloaded packages are only valid for a few days. */
const MOST_AHEAD_MS = 86_400_000;
/**
 * `cause` of an "OFFLINE_LEASE_EXPIRED" error if the device's clock is behind the server's: the lease may be valid.
 */
export const CLOCK_BEHIND = 'CLOCK_BEHIND';

/** The identity that lets a user confirmed by the server keep working offline for a limited time. */
export function buildIdentity(user: User, now: number): OfflineIdentity {
  const { id, name, role, languageMode, login, organizationId, organizationName } = user;
  const verifiedAt = user.offlineVerifiedAt ?? now;
  const copied = { id, name, role, languageMode, login, organizationId, organizationName };
  return { ...copied, verifiedAt, expiresAt: verifiedAt + IDENTITY_LEASE_MS };
}

/** Whether the device's clock is within the lease: neither past its end nor before the server's confirmation. */
export function isLeaseValid({ verifiedAt, expiresAt }: OfflineIdentity, now: number): boolean {
  return now <= expiresAt && !isClockBehind(verifiedAt, now);
}

/** Whether the device's clock shows a time before the server's last confirmation of the user. */
export function isClockBehind(verifiedAt: number, now: number): boolean {
  return now + CLOCK_TOLERANCE_MS < verifiedAt;
}

/** Whether the clock is so wrong that a user just confirmed by the server may be unable to open offline data. */
export function isClockWrong({ offlineVerifiedAt }: User, now: number): boolean {
  const verifiedAt = offlineVerifiedAt ?? now;
  return isClockBehind(verifiedAt, now) || now > verifiedAt + MOST_AHEAD_MS;
}
