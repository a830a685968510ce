import { useContext, useEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react';
import { type DraftStore, DraftStoreContext } from './DraftStoreContext.ts';
import { isSameInput } from './isSameInput.ts';

type NextValue<Value> = Value | ((current: Value) => Value);

/**
 * A form value that is kept when its screen is closed, if there is a draft store. Returns the value, its setter,
 * `forgetSent` and `discard`. `discard` restores the initial value. So does `forgetSent`, unless the value has
 * changed since the render that returned this function; it returns whether the value was unchanged.
 */
export function useDraftState<Value>(
  key: string,
  makeInitial: () => Value,
): readonly [Value, (next: NextValue<Value>) => void, () => boolean, () => void] {
  const [ownDrafts] = useState<Drafts>(() => ({ store: new Map(), shown: new Map() }));
  const drafts = useContext(DraftStoreContext) ?? ownDrafts;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new `makeInitial` must not replace typed text
  const draft = useMemo(() => openDraft(drafts, key, makeInitial), [drafts, key]);
  const value = useSyncExternalStore(draft.subscribe, draft.read);
  useEffect(() => {
    drafts.shown.set(key, draft.take);
    return () => {
      if (drafts.shown.get(key) === draft.take) drafts.shown.delete(key);
    };
  }, [drafts, key, draft]);

  // After a save, the initial value comes from the current record, not from the one with which the form was opened.
  const latestMaker = useRef(makeInitial);
  useEffect(() => {
    latestMaker.current = makeInitial;
  }, [makeInitial]);
  function discard() {
    draft.discard(latestMaker.current());
  }
  function forgetSent(): boolean {
    const isAll = isSameInput(draft.readLast(), value);
    if (isAll) discard();
    return isAll;
  }

  return [value, draft.set, forgetSent, discard];
}

type Drafts = Pick<DraftStore, 'store' | 'shown'>;

function openDraft<Value>({ store, shown: shownForms }: Drafts, key: string, makeInitial: () => Value) {
  const listeners = new Set<() => void>();
  // A key belongs to one form, so the stored value has the type of that form.
  let shown = store.has(key) ? (store.get(key) as Value) : makeInitial();

  function take(value: unknown): void {
    shown = value as Value;
    for (const listener of listeners) listener();
  }

  function show(value: Value): void {
    take(value);
    // The form may have been closed and opened again in the meantime.
    const takeShown = shownForms.get(key);
    if (takeShown !== take) takeShown?.(value);
  }

  /** Returns the latest value, which may have been typed after the form was closed and opened again. */
  const readLast = () => (store.has(key) ? (store.get(key) as Value) : shown);

  return {
    read: () => shown,
    readLast,
    take,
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
