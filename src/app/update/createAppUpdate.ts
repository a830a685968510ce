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
  /** The version that the user has put off until the app starts anew. */
  readonly postponedCode?: number | undefined;
  readonly canInstall: boolean;
  /** There while a download runs. */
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

/** Knows whether there is a newer build, and installs it. */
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
    // An installation has told more since, which must not vanish with a lost signal.
    if (installations === before) put({ update, canInstall });
  }

  async function download(apkUrl: string) {
    put({ progress: { progress: 0, downloadedBytes: 0, totalBytes: 0 } });
    try {
      // News that comes late must not begin it anew.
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

    /** Checks now and whenever the app comes to the front. Gives the way to stop. */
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
      // Where the shell can't lead there, the hint still names the way.
      shell.showInstallPermissionSettings().catch(() => undefined);
    },
  };
}

/** An offer waits for what isn't saved yet, such as the photo for which the app was left. */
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
