const key = 'nrv.lastOwner';

/** Who was last at work in this window, so that he finds his place again also after it was loaded anew. */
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
    // Then he begins at home.
  }
}
