import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { ApiError } from '../../core/api/ApiError.ts';
import { type FollowedWrite, followLostWrite } from '../../core/api/followLostWrite.ts';
import { isAnswerLost } from '../../core/api/isAnswerLost.ts';
import { settleOnce } from '../../core/api/joinRunning.ts';
import { refreshQueryFamilies } from '../../core/api/refreshQueries.ts';
import { refreshTable } from '../../core/api/refreshTable.ts';
import { prepareFailureNote, reportFailedWrite } from '../../core/api/reportFailedWrite.ts';
import type { ServerWrite } from '../../core/api/serverWrite.ts';
import { findLostWrite, forgetFound } from '../../core/api/settleWrite.ts';
import { canonicalJson } from '../../core/contracts/canonicalJson.ts';
import { type ImportAnswer, isFullSession } from '../../core/contracts/projectImports.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { DetailedApiError } from './DetailedApiError.ts';
import type { Ending, ImportRequest } from './ImportRequest.ts';
import { fetchImportSession } from './importClient.ts';
import { isCreationOpen } from './isCreationOpen.ts';
import type { ImportWrite, WizardAction } from './wizardState.ts';

interface Options {
  readonly sessionId: string | undefined;
  /** Counts how often an import was opened. Answers to requests of an earlier visit are ignored. */
  readonly visit: number;
  readonly isOnline: boolean;
  readonly dispatch: (action: WizardAction) => void;
}

/**
 * Returns the request for the import as the user sees it. Called again with the import as it is `now` if an earlier
 * change of the user turns out to have been stored.
 */
export type Describe<Answer> = (now?: ImportAnswer) => ImportRequest<Answer> | Promise<ImportRequest<Answer>>;

interface LostImportWrite extends FollowedWrite {
  readonly isCreation: boolean;
  readonly take: (answer: unknown) => void;
}

/** For each open import, by its id, the function that fetches it again. */
const openImports = new Map<string | undefined, () => Promise<unknown>>();

/**
 * Sends all changes of the open import, one at a time, and finds out the outcome of writes whose answer was lost.
 */
export function useImportWrites({ sessionId, visit, isOnline, dispatch }: Options) {
  const cache = useQueryClient();
  /** A ref, so that a double click sends only one request: state would change only with the next render. */
  const runningVisit = useRef<number>(undefined);
  /** The last write whose answer was lost, until its outcome is known. */
  const lost = useRef<LostImportWrite>(undefined);
  /** Undefined once the import is closed. */
  const openVisit = useRef<number>(undefined);

  // biome-ignore lint/correctness/useExhaustiveDependencies: runs once for each visit
  useEffect(() => {
    openVisit.current = visit;
    const readOpen = () => readAgain('correct');
    openImports.set(sessionId, readOpen);
    return () => {
      if (openImports.get(sessionId) === readOpen) openImports.delete(sessionId);
      openVisit.current = undefined;
      forgetLost();
    };
  }, [visit]);

  function forgetLost() {
    void lost.current?.stop();
    lost.current = undefined;
  }

  /**
   * Runs one task at a time for each import. `work` returns what remains to be done once the next task may start.
   */
  async function run(kind: ImportWrite, work: () => Promise<(() => unknown) | undefined>): Promise<void> {
    if (!isOnline || runningVisit.current === visit) return;
    runningVisit.current = visit;
    dispatch({ type: 'writeBegun', visit, write: kind });
    const finish = await work();
    if (runningVisit.current === visit) runningVisit.current = undefined;
    dispatch({ type: 'writeEnded', visit, write: kind });
    refresh(kind);
    await finish?.();
  }

  /** Refreshes in the background, whether or not the import is still open. */
  function refresh(kind: ImportWrite) {
    const changed = kind === 'apply' || kind === 'check' ? 'importedProject' : 'projectImport';
    void refreshQueryFamilies(cache, refreshTable[changed]);
  }

  function write<Answer>(kind: ImportWrite, describe: Describe<Answer>, ending: Ending<Answer>) {
    return run(kind, async () => {
      const note = prepareFailureNote(cache);
      let request = await describe();
      try {
        const earlier = lost.current;
        // Repeatable requests here are only checks, which leave nothing to be found.
        const mayBeThere = earlier && earlier.write.outcome !== 'repeatable';
        const found = mayBeThere && (await findLostWrite(cache, earlier.write));
        if (mayBeThere && found !== undefined) {
          forgetFound(cache, earlier.write);
          if (lost.current === earlier) earlier.take(found);
          if (isSameWrite(earlier.write, request.write)) return undefined;
          if (earlier.isCreation && request.isCreation) return undefined;
          request = await describe(await readAgain(kind));
        }
        forgetLost();
        const { settle = settleOnce, contract } = request;
        const answer = readAnswer(contract, await settle(cache, request.write));
        return () => finish(ending, answer, false);
      } catch (error) {
        ending.onFailed(error);
        if (openVisit.current !== visit) {
          if (!request.write.changesNothing) {
            void reportFailedWrite(cache, request.write, error, note, (found) =>
              finish(ending, readAnswer(request.contract, found), true),
            );
          }
          return undefined;
        }
        if (isAnswerLost(error)) lost.current ??= follow(kind, request, ending);
        if (isOutdated(kind, error)) await readAgain(kind);
        return undefined;
      }
    });
  }

  /**
   * Reports a stored change. If the user has left the import and opened it again, that visit reads the change first,
   * so that its forms don't show the old values once their input is discarded.
   */
  async function finish<Answer>({ onDone }: Ending<Answer>, answer: Answer, isLate: boolean) {
    if (openVisit.current !== visit) await openImports.get(sessionId)?.();
    await onDone(answer, isLate);
  }

  function follow<Answer>(
    kind: ImportWrite,
    { write: sent, contract, isCreation = false }: ImportRequest<Answer>,
    { onDone, onFailed }: Ending<Answer>,
  ): LostImportWrite {
    function take(answer: unknown) {
      forgetLost();
      dispatch({ type: 'foundDone', visit });
      refresh(kind);
      onDone(readAnswer(contract, answer), true);
    }
    const followed = followLostWrite(cache, sent, {
      onFound: take,
      onMissing(error) {
        if (error) onFailed(error);
        if (isOutdated(kind, error)) void readAgain(kind);
      },
      onRefused(error) {
        forgetLost();
        // Only the engineering review sends repeatable requests, and it shows the service's own message for a
        // refusal.
        onFailed(error instanceof ApiError ? new DetailedApiError(error) : error);
        if (isOutdated(kind, error)) void readAgain(kind);
      },
    });
    return { ...followed, isCreation, take };
  }

  /** Refetches the import after a failure. If that fails as well, the first error stays. */
  async function readAgain(kind: ImportWrite): Promise<ImportAnswer | undefined> {
    if (sessionId === undefined) return undefined;
    const answer = await fetchImportSession(sessionId).catch(() => undefined);
    if (answer && kind === 'apply' && isFullSession(answer))
      dispatch({ type: 'applyChecked', visit, answer });
    else if (answer) dispatch({ type: 'updated', visit, answer });
    return answer;
  }

  return { run, write };
}

/** Whether the user may see a stale import and the service can be reached to refetch it. */
function isOutdated(kind: ImportWrite, error: unknown): boolean {
  // An answer that can't be parsed doesn't tell what the service has done.
  if (!(error instanceof ApiError)) return true;
  if (error.status === 0) return false;
  // Reading the import would replace the button with which the user checks whether the project exists.
  if (kind === 'apply') return !isCreationOpen(error);
  return error.code === 'REVIEW_REVISION_STALE' || isAnswerLost(error);
}

/** Whether both writes request the same change, regardless of the state of the import that they are based on. */
function isSameWrite(one: ServerWrite, other: ServerWrite): boolean {
  return describeContent(one) === describeContent(other);
}

function describeContent({ path, body }: ServerWrite): string {
  const content = Object.entries(body).filter(([name]) => !/^expected|Hash$/.test(name));
  return canonicalJson([path, Object.fromEntries(content)]);
}
