import { idleTime } from '../../core/platform/idleTime.ts';
import { onDemand } from '../../core/ui/onDemand.tsx';

// Loaded separately, so that the home screen, which most users see first, appears sooner.
export const OfflineCapableRoutes = onDemand(
  async () => (await import('./OfflineCapableRoutes.tsx')).OfflineCapableRoutes,
);
export const OnlineRoutes = onDemand(async () => (await import('./OnlineRoutes.tsx')).OnlineRoutes);
export const OfflineFieldWorkspace = onDemand(
  async () => (await import('../../field-work/workspace/OfflineFieldWorkspace.tsx')).OfflineFieldWorkspace,
);

/** Starts loading the screens while the session check is pending, unless the app was opened at the home screen. */
export function loadScreenOf(path: string): void {
  if (path !== '/home' && path !== '/') OfflineCapableRoutes.load().catch(() => undefined);
}

/** Loads all other screens in the background, once the service worker has stored them on the device. */
export async function loadFurtherScreens(): Promise<void> {
  if (!('serviceWorker' in navigator)) return;
  await navigator.serviceWorker.ready;
  // After an update, the device may still have only the previous release stored. The modules of this release would
  // then be downloaded, and a failed download reloads the page (see `installModuleLoadGuard`).
  if (!(await caches.match(import.meta.url))) return;
  for (const { load } of [OfflineCapableRoutes, OfflineFieldWorkspace, OnlineRoutes]) {
    await idleTime();
    await load().catch(() => undefined);
  }
}
