import { useEffect, useRef, useState } from 'react';
import type { AfterWrite, FormWrite } from '../forms/useVersionedForm.ts';

type State = Omit<FormWrite, 'reset'>;

interface Then extends Partial<Omit<AfterWrite, 'onSuccess'>> {
  /** A late success is one after a failure: something else may be typed by then. */
  readonly onSuccess: (answer: undefined, isLate: boolean) => void;
}

const IDLE: State = { isPending: false, isSuccess: false, error: undefined };

/**
 * What a button does beside the usual writes: one at a time however fast it is pressed. `isStored` tells by the records
 * whether what has failed without an answer got through after all.
 */
export function useSingleSave(isStored = () => false) {
  const isRunning = useRef(false);
  const lastThen = useRef<Then>(undefined);
  const [state, setState] = useState(IDLE);

  const gotThrough = state.error !== undefined && isStored();
  useEffect(() => {
    if (!gotThrough) return;
    setState({ ...IDLE, isSuccess: true });
    // A form that has saved draws itself at once, which no effect may ask for.
    queueMicrotask(() => lastThen.current?.onSuccess(undefined, true));
  }, [gotThrough]);

  /** Tells whether it was saved. */
  async function save(action: () => Promise<unknown>, then?: Then): Promise<boolean> {
    if (isRunning.current) return false;
    isRunning.current = true;
    lastThen.current = then;
    setState({ ...IDLE, isPending: true });
    try {
      await action();
      setState({ ...IDLE, isSuccess: true });
      then?.onSuccess(undefined, false);
      return true;
    } catch (error) {
      setState({ ...IDLE, error });
      then?.onError?.(error);
      return false;
    } finally {
      isRunning.current = false;
    }
  }

  return { ...state, save, reset: () => setState(IDLE) };
}
