import { useCallback, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useDirtyFlag } from '../../core/ui/useDirtyFlag.ts';
import type { TextKey } from '../../translations/translate.ts';

/** How the last action or write ended. */
export interface ActionResult {
  readonly error?: unknown;
  readonly successKey?: TextKey;
}

/** A write that takes longer than this is one that somebody could leave behind. */
const SLOW_WRITE_MS = 250;

/**
 * The one way in which buttons and entries of the field-work screen act, and what came of the last one. One action runs
 * at a time and holds everything else; an entry is stored so fast that it holds nothing, not even the next tap.
 * `showNow` brings what is stored onto the screen.
 */
export function useFieldActions(showNow: () => Promise<void>) {
  const [isBusy, setIsBusy] = useState(false);
  const [isWriteSlow, setIsWriteSlow] = useState(false);
  const [result, setResult] = useState<ActionResult>({});
  const isRunning = useRef(false);
  const clearDirtyFlag = useDirtyFlag('offline-local-write', isBusy || isWriteSlow);

  /** Tells whether it succeeded. */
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
    // What follows may be a way out of the screen.
    clearDirtyFlag();
    return ended.error === undefined;
  }

  /** Done when the screen shows what was stored. Fails as the write did. */
  const runFieldWrite = useCallback(
    async (write: () => Promise<unknown>): Promise<void> => {
      const slow = setTimeout(setIsWriteSlow, SLOW_WRITE_MS, true);
      setResult((shown) => (shown.error === undefined ? shown : {}));
      const ended = await settle(write, 'offlineField.saved');
      clearTimeout(slow);
      await showNow();
      // Dialogs compare what they go on from with what the screen shows.
      flushSync(() => {
        setIsWriteSlow(false);
        // An entry made in the same moment may have failed: that stays in sight.
        setResult((shown) => (shown.error !== undefined && ended.error === undefined ? shown : ended));
      });
      if (ended.error !== undefined) throw ended.error;
    },
    [showNow],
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
