import type { QueryClient } from '@tanstack/react-query';
import { networkNotice } from '../platform/networkNotice.ts';
import type { ServerWrite } from './serverWrite.ts';
import { findLostWrite } from './settleWrite.ts';

const FIRST_PAUSE_MS = 3_000;
const LONGEST_PAUSE_MS = 30_000;
/** What a slow line has swallowed can still arrive a while later. */
const MOST_VAIN_SEARCHES = 4;

interface Listener {
  readonly onFound: (answer: unknown) => void;
  /** The server is in reach, and holds nothing of it. */
  readonly onMissing: () => void;
}

/** Asks what became of a write that has failed, until the server tells. Gives the way to stop. */
export function followLostWrite(cache: QueryClient, write: ServerWrite, listener: Listener): () => void {
  let pause = FIRST_PAUSE_MS;
  let vainSearches = 0;
  let isAsking = false;
  let isOver = false;
  let timer = setTimeout(ask, pause);
  const stopListening = networkNotice.subscribe(ask);

  function stop() {
    isOver = true;
    clearTimeout(timer);
    stopListening();
  }

  async function ask() {
    if (isAsking || isOver) return;
    isAsking = true;
    clearTimeout(timer);
    const found = networkNotice.isOnline()
      ? await findLostWrite(cache, write).catch(() => 'AWAY' as const)
      : 'AWAY';
    isAsking = false;
    if (isOver) return;
    if (found !== 'AWAY' && found !== undefined) {
      stop();
      listener.onFound(found);
      return;
    }
    if (found === undefined) {
      if (vainSearches === 0) listener.onMissing();
      vainSearches += 1;
      if (vainSearches === MOST_VAIN_SEARCHES) return stop();
    }
    pause = Math.min(2 * pause, LONGEST_PAUSE_MS);
    timer = setTimeout(ask, pause);
  }

  return stop;
}
