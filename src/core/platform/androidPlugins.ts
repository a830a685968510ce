import { type PluginListenerHandle, registerPlugin } from '@capacitor/core';

export interface AppPlugin {
  getInfo(): Promise<{ readonly build: string; readonly version: string }>;
  addListener(
    event: 'appStateChange',
    listener: (state: { readonly isActive: boolean }) => void,
  ): Promise<PluginListenerHandle>;
}

/** `progress` is a percentage. It is negative while the total size is unknown, and `totalBytes` is 0 then. */
export interface DownloadProgress {
  readonly progress: number;
  readonly downloadedBytes: number;
  readonly totalBytes: number;
}

export interface AppUpdaterPlugin {
  canInstallPackages(): Promise<{ readonly allowed: boolean }>;
  openInstallPermissionSettings(): Promise<void>;
  downloadAndInstall(options: { readonly apkUrl: string }): Promise<void>;
  addListener(
    event: 'downloadProgress',
    listener: (progress: DownloadProgress) => void,
  ): Promise<PluginListenerHandle>;
}

export const App = registerPlugin<AppPlugin>('App', {
  web: () => import('./AppInBrowser.ts').then(({ AppInBrowser }) => new AppInBrowser()),
});

/** Only available in the Android shell. */
export const AppUpdater = registerPlugin<AppUpdaterPlugin>('AppUpdater');
