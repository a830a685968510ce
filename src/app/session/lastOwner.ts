const key = 'nrv.lastOwner';

/**
 * Returns the key of the last user of this window (see `draftOwnerOf`), who returns to the same page when signing
 * in again. The tab's session storage keeps the key during a reload.
 */
export function readLastOwner(): string | undefined {
  try {
    return sessionStorage.getItem(key) ?? undefined;
  } catch {
    return undefined;
  }
}

export function readLastUserId(): string | undefined {
  return readLastOwner()?.split(':')[0];
}

export function storeLastOwner(owner: string): void {
  try {
    sessionStorage.setItem(key, owner);
  } catch {
    // Without it, the user starts at the home screen after signing in.
  }
}
