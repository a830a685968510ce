import type { StoredPackage } from '../offlineTypes.ts';

/** Whether one can work with the package: its project is there and open to the user, and the data not too old. */
export function isUsablePackage(stored: StoredPackage, now = Date.now()): boolean {
  return !stored.deleted && !stored.revoked && Date.parse(stored.expiresAt) > now;
}
