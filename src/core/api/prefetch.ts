import { REQUEST_TIMEOUT_MS } from './requestTimeout.ts';

interface Question {
  readonly address: string;
  readonly answer: Promise<Response>;
}

let asked: Question | undefined;

/** Sends a read before the code that needs its answer has loaded. */
export function prefetch(address: string, request: RequestInit): void {
  const answer = fetch(address, { ...request, signal: AbortSignal.timeout(REQUEST_TIMEOUT_MS) });
  answer.catch(() => undefined); // Handled by the request that takes the answer.
  asked = { address, answer };
}

/**
 * Returns the prefetched answer if the first request is for the same address. Any other first request discards it,
 * since that may be a sign-in, which makes the answer stale.
 */
export function takePrefetched(address: unknown): Promise<Response> | undefined {
  const question = asked;
  asked = undefined;
  return question?.address === address ? question?.answer : undefined;
}

/** Discards an answer that no request has taken, since it may be stale by the time it is needed. */
export function discardPrefetched(): void {
  asked = undefined;
}
