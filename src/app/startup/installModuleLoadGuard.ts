import { type NetworkStatus, networkStatus } from '../../core/platform/networkStatus.ts';

const reloadMarker = 'nrv.preload.reloaded';

interface Dependencies {
  readonly network?: Pick<NetworkStatus, 'isOnline'>;
  readonly reload?: () => void;
}

/**
 * A module that can't be fetched mostly belongs to a build that the server has replaced: the page reloads once
 * for each tab. A second failure is left to whoever asked for the module.
 */
export function installModuleLoadGuard({
  network = networkStatus,
  reload = () => window.location.reload(),
}: Dependencies = {}): void {
  window.addEventListener('vite:preloadError', (event) => {
    if (!(network.isOnline() || isOnDevice()) || !takeReload()) return;
    event.preventDefault();
    reload();
  });
}

/** Whether the page comes back without a network; else a reload would leave nothing but the browser's own notice. */
function isOnDevice(): boolean {
  return 'serviceWorker' in navigator && navigator.serviceWorker.controller !== null;
}

function takeReload(): boolean {
  try {
    if (sessionStorage.getItem(reloadMarker) !== null) return false;
    sessionStorage.setItem(reloadMarker, '1');
    return true;
  } catch {
    return false; // Without the marker a lasting failure would reload for ever.
  }
}
