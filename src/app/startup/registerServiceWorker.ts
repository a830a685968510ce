import { isNativeShell } from '../../core/platform/isAndroidShell.ts';

/** Keeps the application on the device, so that it starts without a network. The Android shell brings its own copy. */
export function registerServiceWorker(): void {
  if (isNativeShell() || !('serviceWorker' in navigator)) return;
  if (document.readyState === 'complete') void register();
  else window.addEventListener('load', register, { once: true });
}

async function register(): Promise<void> {
  try {
    const registration = await navigator.serviceWorker.register('/sw.js', { scope: '/' });
    document.addEventListener('visibilitychange', () => {
      // Without a network there is nothing newer to find.
      if (!document.hidden) registration.update().catch(() => undefined);
    });
    await navigator.serviceWorker.ready;
    // A page that was just loading when the worker took over the others was left out.
    if (!navigator.serviceWorker.controller) registration.active?.postMessage('claim');
  } catch {
    window.dispatchEvent(new Event('nrv:offline-shell-error'));
  }
}
