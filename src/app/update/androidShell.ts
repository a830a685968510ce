import { App, AppUpdater, type DownloadProgress } from '../../core/platform/androidPlugins.ts';
import { isAndroidShell } from '../../core/platform/isAndroidShell.ts';

/**
 * Whether Android lets this app install packages. True if unknown, since the installation then reports the problem.
 */
export async function checkInstallPermission(): Promise<boolean> {
  if (!isAndroidShell()) return false;
  try {
    return (await AppUpdater.canInstallPackages()).allowed;
  } catch {
    return true;
  }
}

export async function showInstallPermissionSettings(): Promise<void> {
  if (isAndroidShell()) await AppUpdater.openInstallPermissionSettings();
}

/** Resolves when the package has been passed to Android's installer. */
export async function downloadAndInstallApk(
  apkUrl: string,
  onProgress?: (progress: DownloadProgress) => void,
): Promise<void> {
  if (!isAndroidShell()) return;
  const listener = onProgress && (await AppUpdater.addListener('downloadProgress', onProgress));
  try {
    await AppUpdater.downloadAndInstall({ apkUrl });
  } finally {
    // A listener that can't be removed does no harm, since no more events follow.
    listener?.remove().catch(() => undefined);
  }
}

/** Calls `onResume` whenever the app comes to the foreground. Returns a function that stops it. */
export function watchAppResume(onResume: () => void): () => void {
  if (!isAndroidShell()) return () => {};
  const listener = App.addListener('appStateChange', ({ isActive }) => {
    if (isActive) onResume();
  });
  const ignore = () => undefined;
  listener.catch(ignore); // Without the plugin, the app only checks for updates when it starts.
  return () => void listener.then(({ remove }) => remove()).catch(ignore);
}
