import { REQUEST_TIMEOUT_MS } from './requestTimeout.ts';

interface Question {
  readonly address: string;
  readonly answer: Promise<Response>;
}

let asked: Question | undefined;

/** Sends a read before the code is there that needs its answer. */
export function prefetch(address: string, request: RequestInit): void {
  const answer = fetch(address, { ...request, signal: AbortSignal.timeout(REQUEST_TIMEOUT_MS) });
  answer.catch(() => undefined); // Whoever takes it learns why.
  asked = { address, answer };
}

/** The answer, when the first request asks the same. Any other may be a sign-in, which makes it an old one. */
export function takePrefetched(address: unknown): Promise<Response> | undefined {
  const question = asked;
  asked = undefined;
  return question?.address === address ? question?.answer : undefined;
}

/** What was asked no longer says how things stand. */
export function discardPrefetched(): void {
  asked = undefined;
}
