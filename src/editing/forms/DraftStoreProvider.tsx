import { type ReactNode, useContext, useEffect, useState } from 'react';
import { type DraftStore, DraftStoreContext } from './DraftStoreContext.ts';
import { LeaveGuardContext } from './LeaveGuardContext.ts';

interface Props {
  /**
   * The user and role to which the drafts belong; undefined while the sign-in form is shown. Another user starts
   * without drafts.
   */
  readonly owner?: string | undefined;
  readonly children: ReactNode;
}

/**
 * Keeps the drafts of all forms inside while the user moves between screens, even if the session ends in the
 * meantime. Makes the browser ask before the page is closed with unsaved input.
 */
export function DraftStoreProvider({ owner, children }: Props) {
  const { unsavedChanges } = useContext(LeaveGuardContext);
  const [kept, setKept] = useState(() => createDrafts(owner));
  const isForeign = owner !== undefined && owner !== kept.owner;
  const drafts = isForeign ? createDrafts(owner) : kept;
  if (isForeign) setKept(drafts);

  useEffect(
    () =>
      unsavedChanges.onForget((keys) => {
        for (const key of keys) {
          drafts.store.delete(key);
          drafts.dirty.delete(key);
        }
      }),
    [unsavedChanges, drafts],
  );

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

function createDrafts(owner: string | undefined): DraftStore {
  return { owner, store: new Map(), dirty: new Map(), shown: new Map() };
}
