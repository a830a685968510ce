import { useEffect, useState } from 'react';
import { wait } from '../../core/platform/wait.ts';

/** The question is a short one: whoever leaves it open for so long is as good as away. */
const SILENCE_MS = 2_000;
/** What fails together is one reason to ask. */
const PAUSE_MS = 1_000;

/**
 * Has the session checked as soon as any request gets no answer, and tells whether the check stays unanswered, too. A
 * server that is known to be away has its own time to be asked again. `check` tells whether the server has answered.
 */
export function useServerSilence(isAtHand: boolean, check: () => Promise<boolean>): boolean {
  const [isSilent, setIsSilent] = useState(false);
  useEffect(() => {
    if (!isAtHand) return;
    let isAsking = false;
    let timer: ReturnType<typeof setTimeout> | undefined;

    async function ask() {
      if (isAsking) return;
      isAsking = true;
      timer = setTimeout(setIsSilent, SILENCE_MS, true);
      // After a failure the screens stay as they are until the root knows that the server is away.
      if (await check()) {
        clearTimeout(timer);
        setIsSilent(false);
      }
      await wait(PAUSE_MS);
      isAsking = false;
    }

    window.addEventListener('nrv:no-answer', ask);
    return () => {
      window.removeEventListener('nrv:no-answer', ask);
      clearTimeout(timer);
      setIsSilent(false);
    };
  }, [isAtHand, check]);
  return isAtHand && isSilent;
}
