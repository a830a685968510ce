import { useContext, useLayoutEffect, useRef } from 'react';
import { DraftStoreContext } from '../../editing/forms/DraftStoreContext.ts';
import { useDraftState } from '../../editing/forms/useDraftState.ts';
import { useKeptInput } from '../../editing/forms/useKeptInput.ts';
import { InputScopeContext } from './InputScopeContext.ts';

type Kept<Value> = ReturnType<typeof useKeptInput<Value>>;

/**
 * What is typed in a form of the open import. It goes with its form, but not with a session that ends by itself. The
 * name tells what in the import it is about.
 */
export function useImportInput<Value>(
  name: string,
  makeInitial: () => Value,
  holdsInput: (value: Value) => boolean,
): Kept<Value> {
  const key = useContext(InputScopeContext).prefix + name;
  return useUntilClosed(key, useKeptInput(key, makeInitial, holdsInput));
}

/** What is open in the import, so that whoever comes back to his input finds it before him. */
export function useImportPlace<Value>(name: string, makeInitial: () => Value) {
  const key = useContext(InputScopeContext).prefix + name;
  const [place, setPlace] = useUntilClosed(key, useDraftState(key, makeInitial));
  return [place, setPlace] as const;
}

function useUntilClosed<Value>(
  key: string,
  [value, setValue, forgetSent, discard]: Kept<Value>,
): Kept<Value> {
  const drafts = useContext(DraftStoreContext);
  const { isLeaving } = useContext(InputScopeContext);
  const isClosed = useRef(false);
  const isResumed = drafts?.store.has(key) === true;

  // biome-ignore lint/correctness/useExhaustiveDependencies: it begins and ends with what the key names
  useLayoutEffect(() => {
    isClosed.current = false;
    // It was that of the form which stood here until this moment.
    if (isResumed && !drafts?.store.has(key)) discard();
    return () => {
      if (isLeaving.current) return;
      isClosed.current = true;
      drafts?.store.delete(key);
      drafts?.dirty.delete(key);
    };
  }, [drafts, key]);

  // An answer that comes after its form was closed brings nothing back, and takes nothing from the next one.
  return [
    value,
    (next) => isClosed.current || setValue(next),
    () => !isClosed.current && forgetSent(),
    discard,
  ];
}
