/*
 * Asks the test controls for each request whether a failure is due, and otherwise passes the
 * request to the wrapped API. Besides a normal answer, the result can be an instruction for the
 * caller, such as breaking off the connection or sending half an answer. Requests that reach the
 * API go through the inner `api`, which also reports the status to the test controls.
 */
import type { IncomingMessage } from 'node:http';
import { setTimeout as wait } from 'node:timers/promises';
import { Refusal } from '../Refusal.ts';
import type { TestControls } from '../TestControls.ts';
import { type Answer, type Api, refusalAnswer, retryAfterHeader } from './createApi.ts';

/** An answer of which only the first half is sent. */
interface StalledAnswer {
  readonly stalled: Answer;
}

/** Wraps the API so that tests can inject failures. */
export function injectFaults(answer: Api, testControls: TestControls) {
  const api: Api = async (incoming, url) => {
    const answered = await answer(incoming, url);
    testControls.noteAnswer(incoming.method ?? 'GET', url.pathname, answered.status);
    return answered;
  };
  return async (
    incoming: IncomingMessage,
    url: URL,
  ): Promise<Answer | StalledAnswer | 'BREAK_OFF' | 'KEEP_WAITING'> => {
    const what = testControls.takeFault(incoming.method ?? 'GET', url.pathname);
    switch (what?.type) {
      case undefined:
        return api(incoming, url);
      // The request takes full effect and only its answer is lost, so a client that tries again
      // repeats a change already made. With 'HANG_UP' the API isn't called at all.
      case 'LOSE_ANSWER':
        await api(incoming, url);
        return 'BREAK_OFF';
      case 'GATEWAY_ERROR':
        await api(incoming, url);
        return page(what.status);
      case 'HANG_UP':
        return 'BREAK_OFF';
      case 'NEVER_ANSWER':
        return 'KEEP_WAITING';
      case 'STALL':
        return { stalled: await api(incoming, url) };
      case 'DELAY':
        // The wait comes before the API call, so the change itself happens late too, and requests
        // that arrive meanwhile can overtake this one.
        await wait(what.milliseconds);
        return api(incoming, url);
      case 'REFUSE':
        // Without a code the refusal looks like a gateway's: an HTML page instead of JSON with a
        // `code`.
        if (what.code === undefined) return page(what.status, what.retryAfter);
        return refusalAnswer(new Refusal(what.status, what.code, what.retryAfter));
      case 'PRETEND':
        if (what.body === 'HTML') return page(200);
        return { status: 200, headers: { 'Content-Type': 'application/json' }, bytes: Buffer.from('{}') };
    }
  };
}

/** The page that a gateway or a hotspot sends in place of the server's answer. */
function page(status: number, retryAfterSeconds?: number): Answer {
  return {
    status,
    headers: { 'Content-Type': 'text/html', ...retryAfterHeader(retryAfterSeconds) },
    bytes: Buffer.from('<!doctype html><title>Gateway</title><p>Please sign in to use this network.</p>'),
  };
}
