import { type ReactNode, useEffect, useState } from 'react';
import { type DraftStore, DraftStoreContext } from './DraftStoreContext.ts';

/**
 * Keeps the drafts of the forms below it while the user moves between them, and has the browser ask before
 * the page is left with unsaved input. A `key` made of user and role starts anew for each of them.
 */
export function DraftStoreProvider({ children }: { children: ReactNode }) {
  const [drafts] = useState<DraftStore>(() => ({ store: new Map(), dirty: new Map() }));

  useEffect(() => {
    const askBeforeLeaving = (event: BeforeUnloadEvent) => {
      if (![...drafts.dirty.values()].includes(true)) return;
      event.preventDefault();
      event.returnValue = '';
    };
    window.addEventListener('beforeunload', askBeforeLeaving);
    return () => window.removeEventListener('beforeunload', askBeforeLeaving);
  }, [drafts]);

  return <DraftStoreContext value={drafts}>{children}</DraftStoreContext>;
}
