import { useContext, useEffect } from 'react';
import { useDirtyFlag } from '../../core/ui/useDirtyFlag.ts';
import { DraftStoreContext } from './DraftStoreContext.ts';
import { useDraftState } from './useDraftState.ts';
import { useMarkDraftDirty } from './useMarkDraftDirty.ts';

/**
 * Like `useDraftState`, for input that is kept until it is stored or discarded, even if the session ends. Reports
 * unsaved input to the guard. The key names the subject of the input.
 *
 * When a save succeeds, call the `forgetSent` that was returned together with the saved value. It clears the input
 * and returns true, unless the user has typed since.
 */
export function useKeptInput<Value>(
  key: string,
  makeInitial: () => Value,
  holdsInput: (value: Value) => boolean,
  /** Removes what must not be kept after the screen was closed. */
  withoutSecrets?: (value: Value) => Value,
): readonly [Value, (next: Value | ((current: Value) => Value)) => void, () => boolean, () => void] {
  const drafts = useContext(DraftStoreContext);
  const [value, setValue, forgetSentValue, discardValue] = useDraftState(key, makeInitial);
  const isUnsaved = holdsInput(value);
  useDirtyFlag(key, isUnsaved, value);
  const release = useMarkDraftDirty(key, isUnsaved, value);

  // Input that doesn't count as unsaved, such as a single choice, isn't kept. It would surprise the user the next
  // time.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each call of `setValue` stores the input
  useEffect(() => {
    if (!isUnsaved) drafts?.store.delete(key);
  }, [drafts, key, isUnsaved, value]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: must only run when the screen is closed
  useEffect(() => {
    if (!drafts || !withoutSecrets) return;
    return () => {
      // A key belongs to one form, so the stored value has the type of that form.
      const kept = withoutSecrets(drafts.store.get(key) as Value);
      if (holdsInput(kept)) drafts.store.set(key, kept);
      else {
        drafts.store.delete(key);
        drafts.dirty.delete(key);
      }
    };
  }, [drafts, key]);

  function discard() {
    discardValue();
    release();
  }
  function forgetSent(): boolean {
    const isAll = forgetSentValue();
    if (isAll) release();
    return isAll;
  }
  return [value, setValue, forgetSent, discard];
}
