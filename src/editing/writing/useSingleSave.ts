import { useEffect, useRef, useState } from 'react';
import type { AfterWrite, FormWrite } from '../forms/useVersionedForm.ts';
import { useIsShown } from './useIsShown.ts';

type State = Omit<FormWrite, 'reset'>;

interface Then extends Partial<Omit<AfterWrite, 'onSuccess'>> {
  /**
   * Only called while the screen is open. `isLate` is whether the save had seemed to fail before: the user may have
   * typed something else since.
   */
  readonly onSuccess: (answer: undefined, isLate: boolean) => void;
}

const IDLE: State = { isPending: false, isSuccess: false, error: undefined };

/**
 * Runs an action and keeps its state, for example a download or several writes that one button starts. Ignores
 * further calls while it is running. `isStored` is whether the records already contain what a failed save has sent,
 * since only its answer may be lost.
 */
export function useSingleSave(isStored = () => false) {
  const isRunning = useRef(false);
  const lastThen = useRef<Then>(undefined);
  const [state, setState] = useState(IDLE);
  const isShown = useIsShown();

  const gotThrough = state.error !== undefined && isStored();
  useEffect(() => {
    if (!gotThrough) return;
    setState({ ...IDLE, isSuccess: true });
    // `onSuccess` of a form uses `flushSync`, which React doesn't allow inside an effect.
    queueMicrotask(() => tellSuccess(lastThen.current, isShown.current, true));
  }, [gotThrough, isShown]);

  /** Returns whether the action has succeeded. */
  async function save(action: () => Promise<unknown>, then?: Then): Promise<boolean> {
    if (isRunning.current) return false;
    isRunning.current = true;
    lastThen.current = then;
    setState({ ...IDLE, isPending: true });
    try {
      await action();
      setState({ ...IDLE, isSuccess: true });
      tellSuccess(then, isShown.current, false);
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

function tellSuccess(then: Then | undefined, isShown: boolean, isLate: boolean) {
  then?.onStored?.(undefined);
  if (isShown) then?.onSuccess(undefined, isLate);
}
