import { useEffect, useRef, useState } from 'react';
import { listenTo } from '../../core/platform/listenTo.ts';
import { wait } from '../../core/platform/wait.ts';

/** The session check is a short request. If it stays unanswered for this long, the server counts as unreachable. */
const SILENCE_MS = 2_000;
const LONGEST_SILENCE_MS = 8_000;
/** Minimum delay between two checks, since requests often fail together. */
const PAUSE_MS = 1_000;

/**
 * Checks the session as soon as any request gets no answer, and returns whether that check stays unanswered, too.
 * Inactive while `isAtHand` is false, since `sessionQuery` checks an unreachable server at intervals. `check`
 * returns whether the server has answered.
 */
export function useServerSilence(isAtHand: boolean, check: () => Promise<boolean>): boolean {
  const [isSilent, setIsSilent] = useState(false);
  // Grows on a slow connection, so that late answers don't make the screens switch to the device's data and back.
  const silenceMs = useRef(SILENCE_MS);
  useEffect(() => {
    if (!isAtHand) return;
    let isAsking = false;
    let timer: ReturnType<typeof setTimeout> | undefined;

    function endSilence() {
      clearTimeout(timer);
      setIsSilent(false);
    }

    async function ask() {
      if (isAsking) return;
      isAsking = true;
      const askedAt = performance.now();
      timer = setTimeout(setIsSilent, silenceMs.current, true);
      // After a failed check, `isAtHand` becomes false and ends the silence. Ending it here would briefly show the
      // server's screens again.
      if (await check()) {
        endSilence();
        const answeredAfter = performance.now() - askedAt;
        silenceMs.current = Math.min(LONGEST_SILENCE_MS, Math.max(SILENCE_MS, 2 * answeredAfter));
      }
      await wait(PAUSE_MS);
      isAsking = false;
    }

    const stopListening = [
      listenTo(window, ['nrv:no-answer'], () => void ask()),
      listenTo(window, ['nrv:late-answer'], endSilence),
    ];
    return () => {
      for (const stop of stopListening) stop();
      endSilence();
    };
  }, [isAtHand, check]);
  return isAtHand && isSilent;
}
