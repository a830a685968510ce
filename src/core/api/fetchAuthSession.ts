import type { AuthSession } from '../contracts/accounts.ts';
import { apiPath } from './apiPath.ts';
import type { ServerClient } from './createServerClient.ts';
import { readAuthSession } from './readAuthSession.ts';
import { REQUEST_TIMEOUT_MS } from './requestTimeout.ts';
import { serverClient } from './serverClient.ts';

/** Fetches the session of the signed-in user, with a timeout. */
export function fetchAuthSession(
  server: Pick<ServerClient, 'apiFetch'> = serverClient,
): Promise<AuthSession> {
  return readAuthSession(server.apiFetch(apiPath`/auth/me`, { timeoutMs: REQUEST_TIMEOUT_MS }));
}
