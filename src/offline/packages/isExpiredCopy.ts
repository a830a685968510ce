import type { StoredPackage } from '../offlineTypes.ts';

/** Whether the package is unusable only because it has expired, so that a connection is enough to renew it. */
export function isExpiredCopy({ deleted, revoked, expiresAt }: StoredPackage): boolean {
  return !deleted && !revoked && Date.parse(expiresAt) <= Date.now();
}
