import { type NetworkNotice, networkNotice } from '../../core/platform/networkNotice.ts';

const reloadMarker = 'nrv.preload.reloaded';

interface Surroundings {
  readonly network?: Pick<NetworkNotice, 'isOnline'>;
  readonly reload?: () => void;
}

/**
 * A module that can't be fetched mostly belongs to a build that the server has replaced: the page reloads once
 * for each tab. A second failure is left to whoever asked for the module.
 */
export function installModuleLoadGuard({
  network = networkNotice,
  reload = () => window.location.reload(),
}: Surroundings = {}): void {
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
