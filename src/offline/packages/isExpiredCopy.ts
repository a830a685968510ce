import type { StoredPackage } from '../offlineTypes.ts';

/** Whether only its age keeps the package from being worked with: a connection is all that it takes. */
export function isExpiredCopy({ deleted, revoked, expiresAt }: StoredPackage, now = Date.now()): boolean {
  return !deleted && !revoked && Date.parse(expiresAt) <= now;
}
