import { useRef, useState } from 'react';

interface SaveState {
  readonly isSaving: boolean;
  readonly error?: unknown;
}

/** Runs the save of a dialog, one at a time however fast the button is pressed, and keeps what went wrong. */
export function useSingleSave() {
  const isRunning = useRef(false);
  const [state, setState] = useState<SaveState>({ isSaving: false });

  /** Tells whether it was saved. */
  async function save(action: () => Promise<unknown>): Promise<boolean> {
    if (isRunning.current) return false;
    isRunning.current = true;
    setState({ isSaving: true });
    try {
      await action();
      setState({ isSaving: false });
      return true;
    } catch (error) {
      setState({ isSaving: false, error });
      return false;
    } finally {
      isRunning.current = false;
    }
  }

  return { ...state, save, clearError: () => setState(({ isSaving }) => ({ isSaving })) };
}
