import { useContext, useEffect } from 'react';
import { useDirtyFlag } from '../../core/ui/useDirtyFlag.ts';
import { DraftStoreContext } from './DraftStoreContext.ts';
import { useDraftState } from './useDraftState.ts';
import { useMarkDraftDirty } from './useMarkDraftDirty.ts';

/**
 * Input that stays until it is stored or discarded, even when the session ends by itself in the middle of a sentence:
 * the value, its setter, `forgetSent` and `discard`. It reports itself to the guard of unsaved changes. The key names what
 * the input is about, so that it comes back there and nowhere else.
 *
 * A save may turn out late, when its user has gone on typing. So whoever sends the value hands on the `forgetSent` that
 * came with it: it forgets only what is still what was sent, and tells whether that was all. `discard` forgets whatever
 * is typed.
 */
export function useKeptInput<Value>(
  key: string,
  makeInitial: () => Value,
  holdsInput: (value: Value) => boolean,
  /** Gives what of it may outlast the screen. */
  withoutSecrets?: (value: Value) => Value,
): readonly [Value, (next: Value | ((current: Value) => Value)) => void, () => boolean, () => void] {
  const drafts = useContext(DraftStoreContext);
  const [value, setValue, forgetSentValue, discardValue] = useDraftState(key, makeInitial);
  const isUnsaved = holdsInput(value);
  useDirtyFlag(key, isUnsaved);
  const release = useMarkDraftDirty(key, isUnsaved);

  // A mere choice isn't worth coming back to: the next time it would be somebody's surprise.
  // biome-ignore lint/correctness/useExhaustiveDependencies: every new value has been stored again
  useEffect(() => {
    if (!isUnsaved) drafts?.store.delete(key);
  }, [drafts, key, isUnsaved, value]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: only with the screen, and never while somebody types
  useEffect(() => {
    if (!drafts || !withoutSecrets) return;
    return () => {
      // A key belongs to one form, so whatever is stored under it has that form's type.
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
