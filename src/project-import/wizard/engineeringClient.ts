import { ApiError } from '../../core/api/ApiError.ts';
import { type ApiPath, apiPath, joinPaths } from '../../core/api/apiPath.ts';
import type { ApiRequest } from '../../core/api/createServerClient.ts';
import { REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { serverClient } from '../../core/api/serverClient.ts';
import { type EngineeringInput, EvsSuggestion } from '../../core/contracts/engineeringActions.ts';
import { EngineeringAnswer, EngineeringReview, UndoAnswer } from '../../core/contracts/engineeringReview.ts';
import type { EditedState } from '../../core/contracts/importWorkbook.ts';
import { DetailedApiError } from './DetailedApiError.ts';
import { importPath } from './importPath.ts';

/** What the engineering review asks for; every failure brings the service's own words along. */
export async function engineeringFetch(path: ApiPath, options?: ApiRequest): Promise<unknown> {
  try {
    return await serverClient.apiFetch(path, options);
  } catch (error) {
    throw error instanceof ApiError ? new DetailedApiError(error) : error;
  }
}

export async function fetchEngineeringReview(
  sessionId: string,
  signal?: AbortSignal,
): Promise<EngineeringReview> {
  const read = { signal, patienceMs: REQUEST_TIMEOUT_MS };
  return EngineeringReview.parse(await engineeringFetch(reviewPath(sessionId), read));
}

export async function submitEngineeringAction(
  sessionId: string,
  input: EngineeringInput,
): Promise<EngineeringAnswer> {
  return EngineeringAnswer.parse(await post(reviewPath(sessionId, apiPath`/action`), input));
}

export async function undoEngineeringAction(sessionId: string, state: EditedState): Promise<UndoAnswer> {
  return UndoAnswer.parse(await post(reviewPath(sessionId, apiPath`/undo`), state));
}

export async function suggestEvs(sessionId: string, cableId: string): Promise<EvsSuggestion> {
  return EvsSuggestion.parse(await post(reviewPath(sessionId, apiPath`/suggest-evs`), { cableId }));
}

function reviewPath(sessionId: string, below?: ApiPath): ApiPath {
  const path = importPath(sessionId, apiPath`/engineering-review`);
  return below ? joinPaths(path, below) : path;
}

function post(path: ApiPath, body: object): Promise<unknown> {
  return engineeringFetch(path, { method: 'POST', body: JSON.stringify(body) });
}
