import { useCallback, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useDirtyFlag } from '../../core/ui/useDirtyFlag.ts';
import { useDeviceWrite } from '../../editing/writing/useDeviceWrite.ts';
import type { TextKey } from '../../translations/translate.ts';

/** The result of the last action or write. */
export interface ActionResult {
  readonly error?: unknown;
  readonly successKey?: TextKey;
}

/** A write that takes longer counts as unsaved input, so that the user is warned before leaving the page. */
const SLOW_WRITE_MS = 250;

/**
 * Runs all actions and writes of the field-work view, and returns the result of the last one. Only one action runs
 * at a time, and it disables all controls. Writes are so fast that they disable nothing. `showNow` shows what has
 * been stored.
 */
export function useFieldActions(showNow: () => Promise<void>) {
  const [isBusy, setIsBusy] = useState(false);
  const [isWriteSlow, setIsWriteSlow] = useState(false);
  const [result, setResult] = useState<ActionResult>({});
  const isRunning = useRef(false);
  const runDeviceWrite = useDeviceWrite();
  const clearDirtyFlag = useDirtyFlag('offline-local-write', isBusy || isWriteSlow);

  /** Resolves to whether the action succeeded. False if another action is still running. */
  async function runFieldAction(action: () => Promise<unknown>, successKey?: TextKey): Promise<boolean> {
    if (isRunning.current) return false;
    isRunning.current = true;
    setIsBusy(true);
    setResult({});
    const ended = await settle(action, successKey);
    await showNow();
    isRunning.current = false;
    setResult(ended);
    setIsBusy(false);
    // The caller may leave the page next, which must not trigger the warning about unsaved changes.
    clearDirtyFlag();
    return ended.error === undefined;
  }

  /** Resolves when the screen shows what was stored. Rejects if the write failed. */
  const runFieldWrite = useCallback(
    async (write: () => Promise<unknown>): Promise<void> => {
      const slow = setTimeout(setIsWriteSlow, SLOW_WRITE_MS, true);
      setResult((shown) => (shown.error === undefined ? shown : {}));
      const ended = await settle(() => runDeviceWrite(write), 'offlineField.saved');
      clearTimeout(slow);
      await showNow();
      // Rendered synchronously: dialogs compare their values with those on the screen.
      flushSync(() => {
        setIsWriteSlow(false);
        // Keeps the error of another write that failed at the same moment.
        setResult((shown) => (shown.error !== undefined && ended.error === undefined ? shown : ended));
      });
      if (ended.error !== undefined) throw ended.error;
    },
    [showNow, runDeviceWrite],
  );

  return { isBusy, result, runFieldAction, runFieldWrite };
}

export type FieldActions = ReturnType<typeof useFieldActions>;

async function settle(action: () => Promise<unknown>, successKey?: TextKey): Promise<ActionResult> {
  try {
    await action();
    return { successKey };
  } catch (error) {
    return { error: error ?? new Error('OFFLINE_WRITE_FAILED') };
  }
}
