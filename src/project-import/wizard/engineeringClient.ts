import { ApiError } from '../../core/api/ApiError.ts';
import { type ApiPath, apiPath, joinPaths } from '../../core/api/apiPath.ts';
import type { ApiRequest } from '../../core/api/createServerClient.ts';
import { serverClient } from '../../core/api/serverClient.ts';
import { DetailedApiError } from './DetailedApiError.ts';
import { importPath } from './importPath.ts';
import type { EditedState } from './workbookClient.ts';

/** What the engineering review asks for; every failure brings the service's own words along. */
export async function engineeringFetch(path: ApiPath, options?: ApiRequest): Promise<unknown> {
  try {
    return await serverClient.apiFetch(path, options);
  } catch (error) {
    throw error instanceof ApiError ? new DetailedApiError(error) : error;
  }
}

export function fetchEngineeringReview(sessionId: string): Promise<unknown> {
  return engineeringFetch(reviewPath(sessionId));
}

export interface EngineeringInput extends EditedState {
  /** Only tells what the action would change. */
  readonly dryRun: boolean;
  readonly groupId?: string;
  readonly action: { readonly kind: string };
}

export function submitEngineeringAction(sessionId: string, input: EngineeringInput): Promise<unknown> {
  return post(reviewPath(sessionId, apiPath`/action`), input);
}

export function undoEngineeringAction(sessionId: string, state: EditedState): Promise<unknown> {
  return post(reviewPath(sessionId, apiPath`/undo`), state);
}

export function suggestEvs(sessionId: string, cableId: string): Promise<unknown> {
  return post(reviewPath(sessionId, apiPath`/suggest-evs`), { cableId });
}

function reviewPath(sessionId: string, below?: ApiPath): ApiPath {
  const path = importPath(sessionId, apiPath`/engineering-review`);
  return below ? joinPaths(path, below) : path;
}

function post(path: ApiPath, body: object): Promise<unknown> {
  return engineeringFetch(path, { method: 'POST', body: JSON.stringify(body) });
}
