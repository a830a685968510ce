import { ApiError } from '../../core/api/ApiError.ts';
import { type ApiPath, apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { type ServerWrite, sendWrite, serverWrite } from '../../core/api/serverWrite.ts';
import { type EngineeringInput, EvsSuggestion } from '../../core/contracts/engineeringActions.ts';
import { EngineeringAnswer, UndoAnswer } from '../../core/contracts/engineeringReview.ts';
import type { EditedState } from '../../core/contracts/importWorkbook.ts';
import { DetailedApiError } from './DetailedApiError.ts';
import { importPath } from './importPath.ts';

/** Sends what the engineering review asks for; every failure brings the service's own words along. */
export async function engineeringFetch(write: ServerWrite): Promise<unknown> {
  try {
    return await sendWrite(write);
  } catch (error) {
    throw error instanceof ApiError ? new DetailedApiError(error) : error;
  }
}

export async function submitEngineeringAction(
  sessionId: string,
  input: EngineeringInput,
): Promise<EngineeringAnswer> {
  const path = reviewPath(sessionId, apiPath`/action`);
  return EngineeringAnswer.parse(await engineeringFetch(serverWrite<EngineeringInput>('POST', path, input)));
}

export async function undoEngineeringAction(sessionId: string, state: EditedState): Promise<UndoAnswer> {
  const path = reviewPath(sessionId, apiPath`/undo`);
  return UndoAnswer.parse(await engineeringFetch(serverWrite<EditedState>('POST', path, state)));
}

export async function suggestEvs(sessionId: string, cableId: string): Promise<EvsSuggestion> {
  const path = reviewPath(sessionId, apiPath`/suggest-evs`);
  const write = serverWrite<{ readonly cableId: string }>('POST', path, { cableId });
  return EvsSuggestion.parse(await engineeringFetch(write));
}

function reviewPath(sessionId: string, below: ApiPath): ApiPath {
  return importPath(sessionId, joinPaths(apiPath`/engineering-review`, below));
}
