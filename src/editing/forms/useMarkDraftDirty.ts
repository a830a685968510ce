import { useCallback, useContext, useEffect } from 'react';
import { DraftStoreContext } from './DraftStoreContext.ts';

/**
 * Tells the draft store whether a draft contains unsaved input. Like the draft, this information is kept when the
 * screen is closed. Returns a function that deletes it, to be called after a successful save.
 */
export function useMarkDraftDirty(key: string, isDirty: boolean): () => void {
  const drafts = useContext(DraftStoreContext);

  useEffect(() => {
    drafts?.dirty.set(key, isDirty);
  }, [drafts, key, isDirty]);

  return useCallback(() => {
    drafts?.dirty.delete(key);
  }, [drafts, key]);
}
