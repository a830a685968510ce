import type { QueryClient } from '@tanstack/react-query';
import { networkStatus } from '../platform/networkStatus.ts';
import { ApiError } from './ApiError.ts';
import { isAnswerLost } from './isAnswerLost.ts';
import type { ServerWrite } from './serverWrite.ts';
import { explainMissing, findLostWrite, forgetFound, type Send } from './settleWrite.ts';

const FIRST_PAUSE_MS = 3_000;
const LONGEST_PAUSE_MS = 30_000;
/**
 * Together these searches take about two minutes. Web servers drop a pending request by then, so nothing can arrive
 * later.
 */
const MOST_VAIN_SEARCHES = 6;

interface Listener {
  readonly onFound: (answer: unknown) => unknown;
  /**
   * Called after the first and after the last search if the server is reachable but has nothing of the write.
   * `error` is the error to show; undefined if the write is repeatable.
   */
  readonly onMissing: (error: ApiError | undefined) => void;
  /** Called if the write was sent again and refused. */
  readonly onRefused?: (error: unknown) => void;
}

/**
 * The result of one search. 'AWAY' means that the search itself got no usable answer, so the outcome is still
 * unknown.
 */
type Finding = 'FOUND' | 'MISSING' | 'REFUSED' | 'AWAY';

export interface FollowedWrite {
  readonly write: ServerWrite;
  /** Searches immediately. Resolves when `onFound` has finished, too. */
  readonly ask: () => Promise<Finding>;
  /** Stops searching. Resolves when no repeated write is in flight any more. */
  readonly stop: () => Promise<unknown>;
}

/**
 * Keeps searching for a write whose answer was lost, until its outcome is known or it can no longer arrive. A
 * repeatable write is sent again as soon as the server is reachable.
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
      forgetFound(cache, write);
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
    // A repeated write must not arrive after the write that follows it. Searches change nothing, so they aren't
    // awaited.
    if (write.outcome === 'repeatable') await asking;
  }

  function askNow() {
    // The user's own attempts don't make the app search less often.
    if (!asking) pause /= 2;
    return ask();
  }

  return { write, ask: askNow, stop };
}

function isTooEarly(error: unknown): boolean {
  return error instanceof ApiError && error.status === 429;
}
