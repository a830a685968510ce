import { useCallback, useContext, useEffect } from 'react';
import { DraftStoreContext } from './DraftStoreContext.ts';

/**
 * Tells the draft store whether the draft holds unsaved input. The flag outlives the screen, like the draft
 * itself; call the returned operation after a successful save.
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
