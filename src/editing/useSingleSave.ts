import { useRef, useState } from 'react';
import type { AfterWrite, FormWrite } from './useVersionedForm.ts';

type State = Omit<FormWrite, 'reset'>;

const IDLE: State = { isPending: false, isSuccess: false, error: undefined };

/** What a button does beside the usual writes: one at a time however fast it is pressed. */
export function useSingleSave() {
  const isRunning = useRef(false);
  const [state, setState] = useState(IDLE);

  /** Tells whether it was saved. */
  async function save(action: () => Promise<unknown>, then?: AfterWrite): Promise<boolean> {
    if (isRunning.current) return false;
    isRunning.current = true;
    setState({ ...IDLE, isPending: true });
    try {
      await action();
      setState({ ...IDLE, isSuccess: true });
      then?.onSuccess(undefined);
      return true;
    } catch (error) {
      setState({ ...IDLE, error });
      then?.onError(error);
      return false;
    } finally {
      isRunning.current = false;
    }
  }

  return { ...state, save, reset: () => setState(IDLE) };
}
