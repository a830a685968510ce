import { useContext, useEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react';
import { DraftStoreContext } from './DraftStoreContext.ts';
import { isSameInput } from './isSameInput.ts';

type NextValue<Value> = Value | ((current: Value) => Value);

/**
 * Form values that are still there when the user comes back to the form: the value, its setter, and two ways back to
 * fresh initial values. Without a draft store around it they live as long as the screen. `forgetSent` is about the value
 * that it came with: what was typed since stays, and it tells whether that was all. `discard` takes back whatever is
 * typed.
 */
export function useDraftState<Value>(
  key: string,
  makeInitial: () => Value,
): readonly [Value, (next: NextValue<Value>) => void, () => boolean, () => void] {
  const [ownStore] = useState(() => new Map<string, unknown>());
  const drafts = useContext(DraftStoreContext);
  const store = drafts?.store ?? ownStore;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new maker mustn't replace what is being typed
  const draft = useMemo(() => openDraft(store, key, makeInitial), [store, key]);
  const value = useSyncExternalStore(draft.subscribe, draft.read);
  useEffect(() => {
    drafts?.shown.set(key, draft.take);
    return () => {
      if (drafts?.shown.get(key) === draft.take) drafts.shown.delete(key);
    };
  }, [drafts, key, draft]);

  // A reset after a save starts from the record as it is then, not as it was when the form opened.
  const latestMaker = useRef(makeInitial);
  useEffect(() => {
    latestMaker.current = makeInitial;
  }, [makeInitial]);
  function discard() {
    const initial = latestMaker.current();
    draft.discard(initial);
    // The form may have been closed and opened again meanwhile.
    const shown = drafts?.shown.get(key);
    if (shown !== draft.take) shown?.(initial);
  }
  function forgetSent(): boolean {
    const isAll = isSameInput(draft.readLast(), value);
    if (isAll) discard();
    return isAll;
  }

  return [value, draft.set, forgetSent, discard];
}

function openDraft<Value>(store: Map<string, unknown>, key: string, makeInitial: () => Value) {
  const listeners = new Set<() => void>();
  // A key belongs to one form, so whatever is stored under it has that form's type.
  let shown = store.has(key) ? (store.get(key) as Value) : makeInitial();

  function show(value: Value): void {
    shown = value;
    for (const listener of listeners) listener();
  }

  /** Also what was typed in another form of this key since. */
  const readLast = () => (store.has(key) ? (store.get(key) as Value) : shown);

  return {
    read: () => shown,
    readLast,
    take: (value: unknown) => show(value as Value),
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    set(next: NextValue<Value>) {
      const value = isUpdate(next) ? next(readLast()) : next;
      store.set(key, value);
      show(value);
    },
    discard(initial: Value) {
      store.delete(key);
      show(initial);
    },
  };
}

function isUpdate<Value>(next: NextValue<Value>): next is (current: Value) => Value {
  return typeof next === 'function';
}
