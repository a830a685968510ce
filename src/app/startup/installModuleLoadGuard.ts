import { type NetworkStatus, networkStatus } from '../../core/platform/networkStatus.ts';

const reloadMarker = 'nrv.preload.reloaded';
/** The time that the next page may take to answer. */
const LEAVING_MS = 60_000;

interface Dependencies {
  readonly network?: Pick<NetworkStatus, 'isOnline'>;
  readonly reload?: () => void;
}

/**
 * Reloads the page when a module can't be loaded, usually because the server has a newer build. This happens once
 * per tab; after that, the code that imports the module has to handle the error.
 */
export function installModuleLoadGuard({
  network = networkStatus,
  reload = () => window.location.reload(),
}: Dependencies = {}): void {
  let leftAt = -Infinity;
  const markLeaving = () => {
    leftAt = performance.now();
  };
  window.addEventListener('beforeunload', () => {
    markLeaving();
    setTimeout(markLeaving); // runs after the browser has asked the user whether to leave
  });
  window.addEventListener('vite:preloadError', (event) => {
    // Firefox and Safari stop loading modules when the user opens another page. A reload would cancel that.
    if (performance.now() - leftAt < LEAVING_MS) return;
    if (!canReload(network) || !takeReload()) return;
    event.preventDefault();
    reload();
  });
}

/** Whether the server or the device can deliver the page. Otherwise a reload would show the browser's error page. */
function canReload(network: Pick<NetworkStatus, 'isOnline'>): boolean {
  return network.isOnline() || ('serviceWorker' in navigator && navigator.serviceWorker.controller !== null);
}

function takeReload(): boolean {
  try {
    if (sessionStorage.getItem(reloadMarker) !== null) return false;
    sessionStorage.setItem(reloadMarker, '1');
    return true;
  } catch {
    return false; // Without the marker, a lasting failure would reload the page forever.
  }
}
