import type { DownloadProgress } from '../../core/platform/androidPlugins.ts';
import {
  checkInstallPermission,
  downloadAndInstallApk,
  showInstallPermissionSettings,
  watchAppResume,
} from './androidShell.ts';
import { type AndroidUpdate, checkAndroidUpdate } from './checkAndroidUpdate.ts';

export interface UpdateState {
  readonly update?: AndroidUpdate | undefined;
  /** The version that the user has postponed until the next start of the app. */
  readonly postponedCode?: number | undefined;
  readonly canInstall: boolean;
  /** Set while a download is running. */
  readonly progress?: DownloadProgress | undefined;
  readonly hasFailed: boolean;
}

export type AppUpdate = ReturnType<typeof createAppUpdate>;

const androidShell = {
  checkAndroidUpdate,
  checkInstallPermission,
  downloadAndInstallApk,
  showInstallPermissionSettings,
  watchAppResume,
};

/** Checks for a newer build and installs it. */
export function createAppUpdate(shell = androidShell) {
  let state: UpdateState = { canInstall: true, hasFailed: false };
  let isChecking = false;
  let isInstalling = false;
  let installations = 0;
  const listeners = new Set<() => void>();

  function put(changes: Partial<UpdateState>) {
    state = { ...state, ...changes };
    for (const listener of listeners) listener();
  }

  async function check() {
    if (isChecking || isInstalling) return;
    isChecking = true;
    const before = installations;
    const [update, canInstall] = await Promise.all([
      shell.checkAndroidUpdate(),
      shell.checkInstallPermission(),
    ]);
    isChecking = false;
    // If an installation has begun since, its results are newer, and a failed check must not hide the dialog.
    if (installations === before) put({ update, canInstall });
  }

  async function download(apkUrl: string) {
    put({ progress: { progress: 0, downloadedBytes: 0, totalBytes: 0 } });
    try {
      // An event that arrives after the end of the download must not show the progress again.
      await shell.downloadAndInstallApk(apkUrl, (progress) => state.progress && put({ progress }));
    } catch (error) {
      put(isPermissionMissing(error) ? { canInstall: false } : { hasFailed: true });
    } finally {
      put({ progress: undefined });
    }
  }

  return {
    get: () => state,
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },

    /** Checks now and whenever the app comes to the foreground. Returns a function that stops it. */
    start() {
      void check();
      return shell.watchAppResume(check);
    },

    postpone() {
      put({ postponedCode: state.update?.remote.versionCode });
    },

    async install() {
      if (!state.update || isInstalling) return;
      const { apkUrl } = state.update.remote;
      isInstalling = true;
      installations += 1;
      put({ hasFailed: false });
      const canInstall = await shell.checkInstallPermission();
      put({ canInstall });
      if (canInstall) await download(apkUrl);
      isInstalling = false;
    },

    openPermissionSettings() {
      put({ hasFailed: false });
      // If the shell can't open the settings, the hint on screen still says where to find them.
      shell.showInstallPermissionSettings().catch(() => undefined);
    },
  };
}

/**
 * Whether to show the offer. It waits while input is unsaved, such as a photo: returning from the camera app
 * triggers a check, too.
 */
export function isOfferShown(
  { update, postponedCode, progress }: UpdateState,
  hasUnsavedInput: boolean,
): boolean {
  if (!update) return false;
  if (progress) return true;
  return !hasUnsavedInput && (update.remote.forceUpdate || update.remote.versionCode !== postponedCode);
}

function isPermissionMissing(error: unknown): boolean {
  const text = error instanceof Error ? error.message : String(error);
  return text.includes('INSTALL_PERMISSION_REQUIRED');
}
