import { isNativeShell } from '../../core/platform/isAndroidShell.ts';

/** Stores the application on the device, so that it starts offline. The Android shell already contains a copy. */
export function registerServiceWorker(): void {
  if (isNativeShell() || !('serviceWorker' in navigator)) return;
  if (document.readyState === 'complete') void register();
  else window.addEventListener('load', register, { once: true });
}

async function register(): Promise<void> {
  try {
    const registration = await navigator.serviceWorker.register('/sw.js', { scope: '/' });
    document.addEventListener('visibilitychange', () => {
      // Fails without a network, which does no harm.
      if (!document.hidden) registration.update().catch(() => undefined);
    });
    await navigator.serviceWorker.ready;
    // A page that was still loading when the worker claimed all pages isn't controlled by the worker yet.
    if (!navigator.serviceWorker.controller) registration.active?.postMessage('claim');
  } catch {
    window.dispatchEvent(new Event('nrv:offline-shell-error'));
  }
}
