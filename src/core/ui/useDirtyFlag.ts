import { createContext, useEffect } from 'react';
import { flushSync } from 'react-dom';

declare global {
  interface WindowEventMap {
    'nrv:dirty': CustomEvent<{ readonly key: string; readonly dirty: boolean }>;
  }
}

/** The guard's own setter, for screens inside it; it does nothing where no guard stands around. */
export const DirtyFlagContext = createContext<(key: string, dirty: boolean) => void>(() => {});

/**
 * Tells the guard of unsaved changes about a form, for as long as the calling screen shows. Gives the way to clear the
 * flag at once: after a save, before leaving.
 */
export function useDirtyFlag(key: string, dirty: boolean): () => void {
  useEffect(() => {
    announce(key, dirty);
    return () => announce(key, false);
  }, [key, dirty]);
  // The navigation that follows asks the guard in the same turn.
  return () => flushSync(() => announce(key, false));
}

function announce(key: string, dirty: boolean) {
  window.dispatchEvent(new CustomEvent('nrv:dirty', { detail: { key, dirty } }));
}
