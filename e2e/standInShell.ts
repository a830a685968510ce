import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';

/** State of the simulated shell, which the page and the test share. */
interface Shell {
  /** All plugin calls so far, such as "AppUpdater.canInstallPackages". */
  readonly calls: string[];
  canInstall: boolean;
  /** Ends the running download, with an error if there is a message. */
  endDownload: (failure?: string) => void;
  /** Closes the camera with a picture. */
  endCamera: () => void;
  readonly tell: (event: string, detail: unknown) => void;
}

declare global {
  interface Window {
    standInShell: Shell;
  }
}

export interface InstalledApp {
  readonly build?: string;
  readonly version?: string;
  readonly canInstall?: boolean;
}

/** Simulates the Android shell around the page, from its next navigation on. */
export async function openInShell(page: Page, app: InstalledApp = {}) {
  await page.route('**/_capacitor_file_/photo.jpg', (route) =>
    route.fulfill({ contentType: 'image/jpeg', body: readFileSync('server/demo/photos/cabinet.jpg') }),
  );
  await page.addInitScript(standIn, { build: '104', version: '1.4.0', canInstall: true, ...app });

  return {
    /** Brings the app to the foreground, as after a visit to the camera or the settings. */
    resume: () => page.evaluate(() => window.standInShell.tell('appStateChange', { isActive: true })),
    tellProgress: (progress: number, downloadedBytes: number, totalBytes: number) =>
      page.evaluate((detail) => window.standInShell.tell('downloadProgress', detail), {
        progress,
        downloadedBytes,
        totalBytes,
      }),
    endDownload: (failure?: string) =>
      page.evaluate((message) => window.standInShell.endDownload(message), failure),
    endCamera: () => page.evaluate(() => window.standInShell.endCamera()),
    allowInstalling: () =>
      page.evaluate(() => {
        window.standInShell.canInstall = true;
      }),
    countCalls: (name: string) =>
      page.evaluate((wanted) => window.standInShell.calls.filter((call) => call === wanted).length, name),
  };
}

/** Runs in the page before its own scripts, which find the plugins by their headers. */
function standIn(app: Required<InstalledApp>) {
  type Listener = (detail: unknown) => void;
  const listeners = new Map<string, { readonly event: string; readonly listener: Listener }>();
  const shell: Shell = {
    calls: [],
    canInstall: app.canInstall,
    endDownload: () => {},
    endCamera: () => {},
    tell(event, detail) {
      for (const known of listeners.values()) if (known.event === event) known.listener(detail);
    },
  };
  const methods: Record<string, () => unknown> = {
    'App.getInfo': () => ({ build: app.build, version: app.version }),
    'AppUpdater.canInstallPackages': () => ({ allowed: shell.canInstall }),
    'AppUpdater.openInstallPermissionSettings': () => undefined,
    'AppUpdater.downloadAndInstall': () =>
      new Promise<void>((resolve, reject) => {
        shell.endDownload = (failure) => (failure ? reject(new Error(failure)) : resolve());
      }),
    'Camera.getPhoto': () =>
      new Promise((resolve) => {
        shell.endCamera = () => resolve({ webPath: '/_capacitor_file_/photo.jpg', format: 'jpeg' });
      }),
  };
  const headerOf = (name: string) => ({
    name,
    methods: [
      { name: 'addListener', rtype: 'callback' },
      { name: 'removeListener' },
      ...Object.keys(methods)
        .filter((method) => method.startsWith(`${name}.`))
        .map((method) => ({ name: method.slice(name.length + 1), rtype: 'promise' })),
    ],
  });

  Object.assign(window, {
    standInShell: shell,
    androidBridge: {},
    Capacitor: {
      PluginHeaders: ['App', 'AppUpdater', 'Camera'].map(headerOf),
      async nativePromise(plugin: string, method: string) {
        shell.calls.push(`${plugin}.${method}`);
        return methods[`${plugin}.${method}`]?.();
      },
      async nativeCallback(
        _plugin: string,
        method: string,
        options: { readonly eventName: string; readonly callbackId?: string },
        listener?: Listener,
      ) {
        if (method === 'removeListener') listeners.delete(options.callbackId ?? '');
        if (method !== 'addListener' || !listener) return undefined;
        const id = String(listeners.size + Math.random());
        listeners.set(id, { event: options.eventName, listener });
        return id;
      },
    },
  });
}
