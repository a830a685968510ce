import type { StoredPackage } from '../offlineTypes.ts';

/** Whether the project exists, the user has access to it, and the data hasn't expired. */
export function isUsablePackage(stored: StoredPackage, now = Date.now()): boolean {
  return !stored.deleted && !stored.revoked && Date.parse(stored.expiresAt) > now;
}
