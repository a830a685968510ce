import { useContext, useLayoutEffect, useRef } from 'react';
import { DraftStoreContext } from '../../editing/forms/DraftStoreContext.ts';
import { useDraftState } from '../../editing/forms/useDraftState.ts';
import { useKeptInput } from '../../editing/forms/useKeptInput.ts';
import { InputScopeContext } from './InputScopeContext.ts';

type Kept<Value> = ReturnType<typeof useKeptInput<Value>>;

/**
 * State of a form in the open import. It is discarded when the form closes, but kept if the sign-in expires. `name`
 * identifies the form's subject within the import.
 */
export function useImportInput<Value>(
  name: string,
  makeInitial: () => Value,
  holdsInput: (value: Value) => boolean,
): Kept<Value> {
  const key = useContext(InputScopeContext).prefix + name;
  return useUntilClosed(key, useKeptInput(key, makeInitial, holdsInput));
}

/**
 * State of what is open in the import. It is kept with the user's input, so that both are there after a new
 * sign-in.
 */
export function useImportPlace<Value>(name: string, makeInitial: () => Value) {
  const { prefix, isLeaving } = useContext(InputScopeContext);
  const key = prefix + name;
  const [place, setPlace] = useUntilClosed(key, useDraftState(key, makeInitial));
  // An answer that arrives after the import was left must not close what the user has opened since.
  return [place, (next: Parameters<typeof setPlace>[0]) => isLeaving.current || setPlace(next)] as const;
}

function useUntilClosed<Value>(
  key: string,
  [value, setValue, forgetSent, discard]: Kept<Value>,
): Kept<Value> {
  const drafts = useContext(DraftStoreContext);
  const { isLeaving } = useContext(InputScopeContext);
  const isClosed = useRef(false);
  const isResumed = drafts?.store.has(key) === true;

  // biome-ignore lint/correctness/useExhaustiveDependencies: runs once for each draft, which the key names
  useLayoutEffect(() => {
    isClosed.current = false;
    // The draft was that of the previous form with this key, which has deleted it since this form was rendered.
    // Start afresh.
    if (isResumed && !drafts?.store.has(key)) discard();
    return () => {
      if (isLeaving.current) return;
      isClosed.current = true;
      drafts?.store.delete(key);
      drafts?.dirty.delete(key);
    };
  }, [drafts, key]);

  // An answer that arrives after the form was closed must neither restore its input nor discard the next form's.
  return [
    value,
    (next) => isClosed.current || setValue(next),
    () => !isClosed.current && forgetSent(),
    discard,
  ];
}
