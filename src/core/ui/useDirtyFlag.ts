import { createContext, useContext, useEffect } from 'react';
import { flushSync } from 'react-dom';

declare global {
  interface WindowEventMap {
    'nrv:dirty': CustomEvent<{ readonly key: string; readonly dirty: boolean }>;
  }
}

/** Takes the reports of the forms below it: the guard's, or those of a part of the page. Outside the guard nobody listens. */
export const DirtyFlagContext = createContext<(key: string, dirty: boolean) => void>(() => {});

/**
 * Tells the guard of unsaved changes about a form, for as long as the calling screen shows. Gives the way to clear the
 * flag at once: after a save, before leaving.
 */
export function useDirtyFlag(key: string, dirty: boolean): () => void {
  const report = useContext(DirtyFlagContext);
  useEffect(() => {
    const tell = (isDirty: boolean) => {
      report(key, isDirty);
      announce(key, isDirty);
    };
    tell(dirty);
    return () => tell(false);
  }, [key, dirty, report]);
  // The navigation that follows asks the guard in the same turn.
  return () => flushSync(() => announce(key, false));
}

function announce(key: string, dirty: boolean) {
  window.dispatchEvent(new CustomEvent('nrv:dirty', { detail: { key, dirty } }));
}
