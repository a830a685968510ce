const reloadMarker = 'nrv.preload.reloaded';

/**
 * A module that can't be fetched mostly belongs to a build that the server has replaced: the page reloads once
 * for each tab. A second failure is left to whoever asked for the module.
 */
export function installModuleLoadGuard(reload = () => window.location.reload()): void {
  window.addEventListener('vite:preloadError', (event) => {
    if (!canReload()) return;
    event.preventDefault();
    reload();
  });
}

function canReload(): boolean {
  try {
    if (sessionStorage.getItem(reloadMarker) !== null) return false;
    sessionStorage.setItem(reloadMarker, '1');
    return true;
  } catch {
    return false; // Without the marker a lasting failure would reload for ever.
  }
}
