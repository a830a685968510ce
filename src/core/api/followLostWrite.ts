import type { QueryClient } from '@tanstack/react-query';
import { networkStatus } from '../platform/networkStatus.ts';
import { ApiError } from './ApiError.ts';
import { isAnswerLost } from './isAnswerLost.ts';
import type { ServerWrite } from './serverWrite.ts';
import { explainMissing, findLostWrite, type Send } from './settleWrite.ts';

const FIRST_PAUSE_MS = 3_000;
const LONGEST_PAUSE_MS = 30_000;
/** They last as long as a web server holds a request, some two minutes: after that nothing arrives any more. */
const MOST_VAIN_SEARCHES = 6;

interface Listener {
  readonly onFound: (answer: unknown) => unknown;
  /**
   * The server is in reach, and holds nothing of it: hears so once at the beginning and once at the end, with what to tell
   * unless it may simply be sent again.
   */
  readonly onMissing: (error: ApiError | undefined) => void;
  /** Sent again, it was refused. */
  readonly onRefused?: (error: unknown) => void;
}

/** What came of one question: nobody knows while the server is away. */
type Finding = 'FOUND' | 'MISSING' | 'REFUSED' | 'AWAY';

export interface FollowedWrite {
  readonly write: ServerWrite;
  /** Asks at once, and ends when all that follows has been done. */
  readonly ask: () => Promise<Finding>;
  /** Ends once nothing of it is on its way any more. */
  readonly stop: () => Promise<unknown>;
}

/**
 * Asks what became of a write that has failed, until the server tells. One that may come twice is sent again as soon as
 * the server is in reach.
 */
export function followLostWrite(
  cache: QueryClient,
  write: ServerWrite,
  listener: Listener,
  send?: Send,
): FollowedWrite {
  let pause = FIRST_PAUSE_MS;
  let vainSearches = 0;
  let asking: Promise<Finding> | undefined;
  let isOver = false;
  let timer = setTimeout(ask, pause);
  const stopListening = networkStatus.subscribe(ask);

  function end() {
    isOver = true;
    clearTimeout(timer);
    stopListening();
  }

  function ask(): Promise<Finding> {
    if (isOver) return Promise.resolve('MISSING');
    clearTimeout(timer);
    asking ??= find().finally(() => {
      asking = undefined;
    });
    return asking;
  }

  async function find(): Promise<Finding> {
    let answer: unknown;
    try {
      if (!networkStatus.isOnline()) return goOn('AWAY');
      answer = await findLostWrite(cache, write, send);
    } catch (error) {
      if (write.outcome !== 'repeatable' || isAnswerLost(error) || isTooEarly(error)) return goOn('AWAY');
      if (!isOver) {
        end();
        listener.onRefused?.(error);
      }
      return 'REFUSED';
    }
    if (answer === undefined) return goOn('MISSING');
    if (!isOver) {
      end();
      await listener.onFound(answer);
    }
    return 'FOUND';
  }

  function goOn(finding: Finding): Finding {
    if (isOver) return finding;
    if (finding === 'MISSING') {
      vainSearches += 1;
      const isLast = vainSearches === MOST_VAIN_SEARCHES;
      if (isLast) end();
      if (isLast || vainSearches === 1) listener.onMissing(explainMissing(cache, write, isLast));
      if (isLast) return finding;
    }
    pause = Math.min(2 * pause, LONGEST_PAUSE_MS);
    timer = setTimeout(ask, pause);
    return finding;
  }

  async function stop() {
    end();
    // Only what is sent again changes something, and it mustn't come after what follows.
    if (write.outcome === 'repeatable') await asking;
  }

  return { write, ask, stop };
}

function isTooEarly(error: unknown): boolean {
  return error instanceof ApiError && error.status === 429;
}
