import { discardPrefetched, prefetch } from '../../core/api/prefetch.ts';
import { preopenDatabase, VAULT_DB_NAME } from '../../offline/vault/createVaultDatabase.ts';

// Runs while the page's other scripts are loading, since the first screen needs the session and the vault.
if (navigator.onLine) {
  const credentials = __API_ORIGIN__ === '' ? 'same-origin' : 'include';
  prefetch(`${__API_ORIGIN__}/api/auth/me`, { credentials, headers: { 'Content-Type': 'application/json' } });
  if ('BroadcastChannel' in window) watchOtherWindows();
}
preopenDatabase();

/** Discards the prefetched answer after a sign-in or sign-out in another window, which makes it stale. */
function watchOtherWindows(): void {
  const channel = new BroadcastChannel(VAULT_DB_NAME);
  channel.onmessage = discardPrefetched;
  // When the page has loaded, the application has already used the answer.
  window.addEventListener('load', () => channel.close(), { once: true });
}
