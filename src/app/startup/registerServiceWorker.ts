import { isNativeShell } from '../../core/platform/isAndroidShell.ts';
import { wait } from '../../core/platform/wait.ts';

const LONGEST_DELAY_MS = 5 * 60_000;

/** Stores the application on the device, so that it starts offline. The Android shell already contains a copy. */
export function registerServiceWorker(): void {
  if (isNativeShell() || !('serviceWorker' in navigator)) return;
  if (document.readyState === 'complete') void register();
  else window.addEventListener('load', register, { once: true });
}

async function register(): Promise<void> {
  const registration = await install();
  document.addEventListener('visibilitychange', () => {
    // Fails without a network, which does no harm.
    if (!document.hidden) registration.update().catch(() => undefined);
  });
  // A page that was still loading when the worker claimed all pages isn't controlled by the worker yet.
  if (!navigator.serviceWorker.controller) registration.active?.postMessage('claim');
}

/**
 * Repeats the registration until a worker is installed. If a single file fails during the first installation, the
 * browser discards the worker and doesn't try again.
 */
async function install(): Promise<ServiceWorkerRegistration> {
  const { serviceWorker } = navigator;
  for (let delayMs = 5_000; ; delayMs = Math.min(2 * delayMs, LONGEST_DELAY_MS)) {
    try {
      // Has no effect while an installation is running.
      await serviceWorker.register('/sw.js', { scope: '/' });
    } catch {
      window.dispatchEvent(new Event('nrv:offline-shell-error'));
    }
    const registration = await Promise.race([serviceWorker.ready, wait(delayMs)]);
    if (registration) return registration;
  }
}
