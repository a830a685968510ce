import { App, AppUpdater, type DownloadProgress } from '../../core/platform/androidPlugins.ts';
import { isAndroidShell } from '../../core/platform/isAndroidShell.ts';

/** Whether Android lets this app install packages. A shell that can't tell will say so when it installs. */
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

/** Done when the package has been handed to the system's installer. */
export async function downloadAndInstallApk(
  apkUrl: string,
  onProgress?: (progress: DownloadProgress) => void,
): Promise<void> {
  if (!isAndroidShell()) return;
  const listener = onProgress && (await AppUpdater.addListener('downloadProgress', onProgress));
  try {
    await AppUpdater.downloadAndInstall({ apkUrl });
  } finally {
    // One that stays hears nothing more.
    listener?.remove().catch(() => undefined);
  }
}

/** Calls whenever the app comes to the front. Gives the way to stop. */
export function watchAppResume(onResume: () => void): () => void {
  if (!isAndroidShell()) return () => {};
  const listener = App.addListener('appStateChange', ({ isActive }) => {
    if (isActive) onResume();
  });
  const ignore = () => undefined;
  listener.catch(ignore); // Without the plugin the app only checks when it starts.
  return () => void listener.then(({ remove }) => remove()).catch(ignore);
}
