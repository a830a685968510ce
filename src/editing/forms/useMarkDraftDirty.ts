import { useCallback, useContext, useEffect } from 'react';
import { DraftStoreContext } from './DraftStoreContext.ts';

/**
 * Tells the draft store whether a draft contains unsaved input. Like the draft, this information is kept when the
 * screen is closed. Returns a function that deletes it, to be called after a successful save. `input` is the same as
 * for `useDirtyFlag`.
 */
export function useMarkDraftDirty(key: string, isDirty: boolean, input?: unknown): () => void {
  const drafts = useContext(DraftStoreContext);

  // biome-ignore lint/correctness/useExhaustiveDependencies: marks again what is typed after a discard
  useEffect(() => {
    drafts?.dirty.set(key, isDirty);
  }, [drafts, key, isDirty, input]);

  return useCallback(() => {
    drafts?.dirty.delete(key);
  }, [drafts, key]);
}
