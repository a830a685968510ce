import { createContext, useContext, useEffect } from 'react';
import { flushSync } from 'react-dom';

declare global {
  interface WindowEventMap {
    'nrv:dirty': CustomEvent<{ readonly key: string; readonly dirty: boolean }>;
  }
}

/**
 * Receives the dirty flags of the forms inside. Provided by `UnsavedChangesGuard`, and by parts of a page that
 * check only their own forms. Does nothing without a provider.
 */
export const DirtyFlagContext = createContext<(key: string, dirty: boolean) => void>(() => {});

/**
 * Tells `UnsavedChangesGuard` whether a form has unsaved input, as long as the component is mounted. Returns a
 * function that clears the flag immediately, for leaving the page after a save.
 *
 * Forms also pass their `input`, which changes whenever the user types: a form can stay open after its input was
 * discarded, for example if Back has only turned the page of a list. What is typed then is unsaved again.
 */
export function useDirtyFlag(key: string, dirty: boolean, input?: unknown): () => void {
  const report = useContext(DirtyFlagContext);
  useEffect(() => {
    const tell = (isDirty: boolean) => {
      report(key, isDirty);
      announce(key, isDirty);
    };
    tell(dirty);
    return () => tell(false);
  }, [key, dirty, report]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: reports again what is typed after a discard
  useEffect(() => {
    if (dirty) report(key, true);
  }, [key, dirty, report, input]);
  // Synchronous, since the navigation that follows asks the guard immediately.
  return () => flushSync(() => announce(key, false));
}

function announce(key: string, dirty: boolean) {
  window.dispatchEvent(new CustomEvent('nrv:dirty', { detail: { key, dirty } }));
}
