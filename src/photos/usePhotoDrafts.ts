import { useContext, useEffect, useMemo, useReducer, useSyncExternalStore } from 'react';
import { useDirtyFlag } from '../core/ui/useDirtyFlag.ts';
import { type DraftStore, DraftStoreContext } from '../editing/forms/DraftStoreContext.ts';
import { type LeaveGuard, LeaveGuardContext } from '../editing/forms/LeaveGuardContext.ts';
import { createPhotoDrafts, type Draft, hasPhotoInput, type PhotoDrafts } from './createPhotoDrafts.ts';

/** The draft of the photo section on the page of an object or cable. Like other input, it outlives the session. */
export function usePhotoDrafts(pageId: string): { readonly draft?: Draft; readonly drafts: PhotoDrafts } {
  const { askBefore, unsavedChanges } = useContext(LeaveGuardContext);
  const store = useContext(DraftStoreContext);
  const key = keyOf(pageId);
  const [discards, countDiscard] = useReducer((count: number) => count + 1, 0);
  useEffect(
    () => unsavedChanges.onForget((keys) => keys.includes(key) && countDiscard()),
    [unsavedChanges, key],
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: discarded drafts ignore changes, so a discard needs new ones
  const drafts = useMemo(
    () => openPhotoDrafts(store, pageId, askBefore),
    [store, pageId, askBefore, discards],
  );
  const draft = useSyncExternalStore(drafts.subscribe, drafts.get);
  useDirtyFlag(key, hasPhotoInput(draft));
  return { draft, drafts };
}

export function openPhotoDrafts(
  store: DraftStore | null,
  pageId: string,
  askBefore: LeaveGuard['askBefore'],
): PhotoDrafts {
  const key = keyOf(pageId);
  // The cast is safe: no other code uses the key.
  const kept = store?.store.get(key) as PhotoDrafts | undefined;
  if (kept) return kept;
  const drafts = createPhotoDrafts(askBefore);
  let isKept = false;
  // Never unsubscribed, since a photo can still change after its section was closed, for example when its save ends.
  drafts.subscribe(() => {
    // Discarding a photo removes it from the store. Its position may arrive later, and must not restore the photo.
    if (isKept && store?.store.get(key) !== drafts) return;
    isKept = hasPhotoInput(drafts.get());
    store?.dirty.set(key, isKept);
    if (isKept) store?.store.set(key, drafts);
    else store?.store.delete(key);
  });
  return drafts;
}

function keyOf(pageId: string): string {
  return `photo:${pageId}`;
}
