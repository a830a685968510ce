import { discardPrefetched, prefetch } from '../../core/api/prefetch.ts';
import { preopenDatabase, VAULT_DB_NAME } from '../../offline/vault/createVaultDatabase.ts';

// Runs while the page's other scripts still load: nothing is drawn before server and device have said who is at work.
if (navigator.onLine) {
  const credentials = __API_ORIGIN__ === '' ? 'same-origin' : 'include';
  prefetch(`${__API_ORIGIN__}/api/auth/me`, { credentials, headers: { 'Content-Type': 'application/json' } });
  if ('BroadcastChannel' in window) watchOtherWindows();
}
preopenDatabase();

/** Whoever signs in or out in one of them makes the answer an old one. */
function watchOtherWindows(): void {
  const channel = new BroadcastChannel(VAULT_DB_NAME);
  channel.onmessage = discardPrefetched;
  // By then the application has taken it.
  window.addEventListener('load', () => channel.close(), { once: true });
}
