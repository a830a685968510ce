import type { ApiPath } from './apiPath.ts';
import { createServerClient } from './createServerClient.ts';
import { takePrefetched } from './prefetch.ts';
import { REQUEST_TIMEOUT_MS } from './requestTimeout.ts';

/** The client that the whole app shares. */
export const serverClient = createServerClient({
  origin: __API_ORIGIN__,
  events: globalThis.window ?? new EventTarget(),
  fetch: (input, init) => takePrefetched(input) ?? globalThis.fetch(input, init),
});

export const { buildApiUrl, setCsrfToken, getCsrfToken } = serverClient;

/**
 * For reads only: without an answer they fail after a timeout and can be retried. Writes go through `serverWrite`.
 */
export function apiFetch(
  path: ApiPath,
  {
    signal,
    timeoutMs = REQUEST_TIMEOUT_MS,
  }: { readonly signal?: AbortSignal; readonly timeoutMs?: number } = {},
): Promise<unknown> {
  return serverClient.apiFetch(path, { signal, timeoutMs });
}

export const API_ORIGIN = serverClient.origin;
export const API_CREDENTIALS = serverClient.credentials;
