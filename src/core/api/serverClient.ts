import { createServerClient } from './createServerClient.ts';

/** The client that the whole application shares. */
export const serverClient = createServerClient({
  origin: __API_ORIGIN__,
  events: globalThis.window ?? new EventTarget(),
  fetch: (input, init) => globalThis.fetch(input, init),
});

export const { apiFetch, buildApiUrl, setCsrfToken, getCsrfToken } = serverClient;
export const API_ORIGIN = serverClient.origin;
export const API_CREDENTIALS = serverClient.credentials;
