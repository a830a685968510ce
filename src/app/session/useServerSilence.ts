import { useEffect, useRef, useState } from 'react';
import { listenTo } from '../../core/platform/listenTo.ts';
import { wait } from '../../core/platform/wait.ts';

/** The question is a short one: whoever leaves it open for so long is as good as away. */
const SILENCE_MS = 2_000;
const LONGEST_SILENCE_MS = 8_000;
/** What fails together is one reason to ask. */
const PAUSE_MS = 1_000;

/**
 * Has the session checked as soon as any request gets no answer, and tells whether the check stays unanswered, too. A
 * server that is known to be away has its own time to be asked again. `check` tells whether the server has answered.
 */
export function useServerSilence(isAtHand: boolean, check: () => Promise<boolean>): boolean {
  const [isSilent, setIsSilent] = useState(false);
  // On a weak line every answer is late: the screens shall not turn to the device and back with each.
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
      // After a failure the screens stay as they are until the root knows that the server is away.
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
