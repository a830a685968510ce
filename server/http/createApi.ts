/*
 * Turns the list of request definitions into one function that answers an HTTP request. It finds
 * the definition for the method and path, reads the body within that definition's limit, runs the
 * handler and wraps what it returns as JSON, unless that is already a file answer. Whatever is
 * thrown on the way becomes a refusal, so the caller gets an `Answer` in both cases.
 */
import type { IncomingMessage } from 'node:http';
import { ZodError } from 'zod';
import { Refusal } from '../Refusal.ts';
import type { Store } from '../Store.ts';
import type { TestControls } from '../TestControls.ts';
import { FileAnswer } from './FileAnswer.ts';
import { findRequest } from './findRequest.ts';
import { readBytes } from './readBytes.ts';
import type { RequestDefinition } from './request.ts';

export interface Answer {
  readonly status: number;
  readonly headers: Readonly<Record<string, string>>;
  readonly bytes: Buffer;
}

/** Answers a request. `url` lacks the "/api" prefix. Every refusal contains a `code`. */
export type Api = (incoming: IncomingMessage, url: URL) => Promise<Answer>;

export function createApi(
  store: Store,
  testControls: TestControls,
  requests: readonly RequestDefinition[],
): Api {
  return async (incoming, url) => {
    const method = incoming.method ?? 'GET';
    const answerHeaders: Record<string, string> = {};
    const closing = new AbortController();
    const close = () => closing.abort();
    // Lets a handler stop long work through `signal` once nobody can receive the answer. A
    // connection can carry several requests in turn, so `finally` must take the listener off
    // again; otherwise listeners would pile up on the socket.
    incoming.socket.once('close', close);
    try {
      const { definition, parameters } = findRequest(requests, method, url.pathname);
      const bytes = await readBytes(incoming, definition.maxBytes);
      const answer = await definition.answer({
        store,
        testControls,
        method,
        path: url.pathname,
        query: url.searchParams,
        headers: incoming.headers,
        bytes,
        signal: closing.signal,
        answerHeaders,
        // A wrong name is a mistake in the handler, not in the request, so it ends as a 500.
        param: (name) => parameters[name] ?? fail(`${definition.path} has no part ":${name}"`),
        read: (contract) => contract.parse(JSON.parse(bytes.toString())),
      });
      // Runs only after the handler has succeeded and before the answer is returned, so a save
      // that throws ends in a refusal instead of a reported success.
      if (method !== 'GET') store.save();
      if (answer instanceof FileAnswer) return answer;
      return jsonAnswer(200, answer, answerHeaders);
    } catch (error) {
      return refusalAnswer(toRefusal(error));
    } finally {
      incoming.socket.off('close', close);
    }
  };
}

export function refusalAnswer({ status, code, retryAfterSeconds, explanation }: Refusal): Answer {
  return jsonAnswer(status, { code, message: explanation }, retryAfterHeader(retryAfterSeconds));
}

export function retryAfterHeader(seconds: number | undefined): Readonly<Record<string, string>> {
  return seconds === undefined ? {} : { 'Retry-After': String(seconds) };
}

function jsonAnswer(status: number, body: unknown, headers: Readonly<Record<string, string>>): Answer {
  return {
    status,
    headers: { 'Content-Type': 'application/json', 'Cache-Control': 'no-store', ...headers },
    bytes: Buffer.from(JSON.stringify(body)),
  };
}

function toRefusal(error: unknown): Refusal {
  if (error instanceof Refusal) return error;
  // The body violates its contract or isn't JSON.
  if (error instanceof ZodError || error instanceof SyntaxError) return new Refusal(400, 'VALIDATION_ERROR');
  console.error(error);
  return new Refusal(500, 'SERVER_ERROR');
}

function fail(message: string): never {
  throw new Error(message);
}
