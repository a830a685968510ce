import type { QueryClient } from '@tanstack/react-query';
import { ApiError } from '../../core/api/ApiError.ts';
import { type ApiPath, apiPath, joinPaths } from '../../core/api/apiPath.ts';
import type { PrepareSearch } from '../../core/api/findWritten.ts';
import { settleOnce } from '../../core/api/joinRunning.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { type ServerWrite, serverWrite } from '../../core/api/serverWrite.ts';
import type { AuthSession } from '../../core/contracts/accounts.ts';
import { type EngineeringInput, EvsSuggestion } from '../../core/contracts/engineeringActions.ts';
import {
  EngineeringAnswer,
  type EngineeringHistoryEntry,
  EngineeringReview,
  UndoAnswer,
} from '../../core/contracts/engineeringReview.ts';
import type { EditedState } from '../../core/contracts/importWorkbook.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { DetailedApiError } from './DetailedApiError.ts';
import type { ImportRequest } from './ImportRequest.ts';
import { fetchImportSession } from './importClient.ts';
import { importPath } from './importPath.ts';

/** The service checks each of these requests against the whole import. */
const longWork = { timeoutMs: LONG_REQUEST_TIMEOUT_MS };

/** Sends a request of the engineering review. Its errors carry the service's own message. */
export async function engineeringFetch(cache: QueryClient, write: ServerWrite): Promise<unknown> {
  try {
    return await settleOnce(cache, write);
  } catch (error) {
    throw error instanceof ApiError ? new DetailedApiError(error) : error;
  }
}

/** `history` belongs to the review on which the action is based. */
export function submitEngineeringAction(
  sessionId: string,
  input: EngineeringInput,
  history: EngineeringReview['history'],
): ImportRequest<EngineeringAnswer> {
  const path = reviewPath(sessionId, apiPath`/action`);
  const outcome = input.dryRun ? 'repeatable' : searchOwnChange(sessionId, history);
  return {
    write: serverWrite<EngineeringInput>('POST', path, input, outcome, {
      ...longWork,
      changesNothing: input.dryRun,
    }),
    contract: EngineeringAnswer,
    settle: engineeringFetch,
    isCreation: input.action.kind === 'ADD_EVS' && !input.dryRun,
  };
}

/**
 * Only one change can follow the state that the action was based on, and the history names its author. If that is
 * the user, the action has been stored.
 */
function searchOwnChange(sessionId: string, known: EngineeringReview['history']): PrepareSearch {
  return async (cache) => {
    const ownName = cache.getQueryData<AuthSession | null>(queryKeys.session())?.user.name;
    return async () => {
      const review = await fetchEngineeringReview(sessionId);
      const [made] = review.history
        .filter(({ id }) => known.every((entry) => entry.id !== id))
        .sort((a, b) => a.version - b.version);
      if (made === undefined || (made.actorName ?? ownName) !== ownName) return undefined;
      const session = await fetchImportSession(sessionId);
      return { dryRun: false, impact: { summary: made.summary }, session, review };
    };
  };
}

/** Undoes the last change that the user saw, and no later one. */
export function undoEngineeringAction(
  sessionId: string,
  state: EditedState,
  last: EngineeringHistoryEntry | undefined,
): ImportRequest<UndoAnswer> {
  const path = reviewPath(sessionId, apiPath`/undo`);
  const search: PrepareSearch = async () => async () => {
    const review = await fetchEngineeringReview(sessionId);
    if (!last || review.history.some(({ id }) => id === last.id)) return undefined;
    const session = await fetchImportSession(sessionId);
    return { session, review, undoneSummary: last.summary };
  };
  return {
    write: serverWrite<EditedState>('POST', path, state, search, longWork),
    contract: UndoAnswer,
    settle: engineeringFetch,
  };
}

export function suggestEvs(sessionId: string, cableId: string): ImportRequest<EvsSuggestion> {
  const path = reviewPath(sessionId, apiPath`/suggest-evs`);
  return {
    write: serverWrite<{ readonly cableId: string }>('POST', path, { cableId }, 'repeatable', {
      ...longWork,
      changesNothing: true,
    }),
    contract: EvsSuggestion,
    settle: engineeringFetch,
  };
}

export async function fetchEngineeringReview(
  sessionId: string,
  signal?: AbortSignal,
): Promise<EngineeringReview> {
  const path = importPath(sessionId, apiPath`/engineering-review`);
  return readAnswer(EngineeringReview, await apiFetch(path, { signal, ...longWork }));
}

function reviewPath(sessionId: string, below: ApiPath): ApiPath {
  return importPath(sessionId, joinPaths(apiPath`/engineering-review`, below));
}
