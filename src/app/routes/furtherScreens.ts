import { idleTime } from '../../core/platform/idleTime.ts';
import { onDemand } from '../../core/ui/onDemand.tsx';

// Everybody begins with the home screen; the others would only hold it up.
export const OfflineCapableRoutes = onDemand(
  async () => (await import('./OfflineCapableRoutes.tsx')).OfflineCapableRoutes,
);
export const OnlineRoutes = onDemand(async () => (await import('./OnlineRoutes.tsx')).OnlineRoutes);
export const OfflineFieldWorkspace = onDemand(
  async () => (await import('../../field-work/workspace/OfflineFieldWorkspace.tsx')).OfflineFieldWorkspace,
);

/** Who opens another address than the home screen needs its table while the server is still being asked. */
export function loadScreenOf(path: string): void {
  if (path !== '/home' && path !== '/') OfflineCapableRoutes.load().catch(() => undefined);
}

/** Has every screen at hand before it is needed, as soon as all of them lie on the device. */
export async function loadFurtherScreens(): Promise<void> {
  if (!('serviceWorker' in navigator)) return;
  await navigator.serviceWorker.ready;
  // After an update the worker may still keep the last release; a download that fails would reload the page.
  if (!(await caches.match(import.meta.url))) return;
  for (const { load } of [OfflineCapableRoutes, OfflineFieldWorkspace, OnlineRoutes]) {
    await idleTime();
    await load().catch(() => undefined);
  }
}
