import { serverClient } from '../core/api/serverClient.ts';
import { deviceClock } from '../core/platform/clock.ts';
import { networkStatus } from '../core/platform/networkStatus.ts';
import { applyLanguageMode } from '../translations/languageMode.ts';
import type { OfflineWindow } from './offlineTypes.ts';
import { VAULT_DB_NAME } from './vault/createVaultDatabase.ts';

export const browserWindow: OfflineWindow = {
  databaseFactory: globalThis.indexedDB,
  databaseName: VAULT_DB_NAME,
  ...('BroadcastChannel' in globalThis && { channel: new BroadcastChannel(VAULT_DB_NAME) }),
  events: globalThis.window ?? new EventTarget(),
  isVisible: () => !document.hidden,
  isOnline: networkStatus.isOnline,
  // Looked up on every access: the `sessionStorage` getter itself throws in browsers that block storage.
  tabStorage: {
    get length() {
      return sessionStorage.length;
    },
    key: (position) => sessionStorage.key(position),
    getItem: (name) => sessionStorage.getItem(name),
    removeItem: (name) => sessionStorage.removeItem(name),
  },
  storageManager: globalThis.navigator?.storage,
  locks: globalThis.navigator?.locks,
  clock: {
    ...deviceClock,
    monotonic: () => performance.now(),
    startTimer: (milliseconds, action) => {
      const timer = setTimeout(action, milliseconds);
      return () => clearTimeout(timer);
    },
  },
  server: serverClient,
  applyLanguageMode,
};
