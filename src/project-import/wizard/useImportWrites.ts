import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { ApiError } from '../../core/api/ApiError.ts';
import { type FollowedWrite, followLostWrite } from '../../core/api/followLostWrite.ts';
import { isAnswerLost } from '../../core/api/isAnswerLost.ts';
import { refreshQueryFamilies } from '../../core/api/refreshQueries.ts';
import { refreshTable } from '../../core/api/refreshTable.ts';
import type { ServerWrite } from '../../core/api/serverWrite.ts';
import { findLostWrite, settleWrite } from '../../core/api/settleWrite.ts';
import { canonicalJson } from '../../core/contracts/canonicalJson.ts';
import { type ImportAnswer, isFullSession } from '../../core/contracts/projectImports.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { DetailedApiError } from './DetailedApiError.ts';
import type { Ending, ImportRequest } from './ImportRequest.ts';
import { fetchImportSession } from './importClient.ts';
import type { ImportWrite, WizardAction } from './wizardState.ts';

interface Options {
  readonly sessionId: string | undefined;
  /** What comes from an earlier one counts for nothing. */
  readonly visit: number;
  readonly isOnline: boolean;
  readonly dispatch: (action: WizardAction) => void;
}

/** Makes a write of the import as the user sees it; or of the one as it is `now`, where his own last change came between. */
export type Describe<Answer> = (now?: ImportAnswer) => ImportRequest<Answer> | Promise<ImportRequest<Answer>>;

interface LostImportWrite extends FollowedWrite {
  readonly isCreation: boolean;
  readonly take: (answer: unknown) => void;
}

/** Sends all that changes the open import, one after the other. Each write ends with what became of it. */
export function useImportWrites({ sessionId, visit, isOnline, dispatch }: Options) {
  const cache = useQueryClient();
  /** Known before the screen is drawn anew: a double click sends once. */
  const runningVisit = useRef<number>(undefined);
  /** The last one, as long as nobody knows what became of it. */
  const lost = useRef<LostImportWrite>(undefined);

  // biome-ignore lint/correctness/useExhaustiveDependencies: it goes with the visit
  useEffect(() => forgetLost, [visit]);

  function forgetLost() {
    void lost.current?.stop();
    lost.current = undefined;
  }

  /** One at a time for an import. `work` gives what is left to do once the next may begin. */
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

  /** Nobody waits for it, and it doesn't matter whether the import is still open. */
  function refresh(kind: ImportWrite) {
    const changed = kind === 'apply' || kind === 'check' ? 'importedProject' : 'projectImport';
    void refreshQueryFamilies(cache, refreshTable[changed]);
  }

  function write<Answer>(kind: ImportWrite, describe: Describe<Answer>, ending: Ending<Answer>) {
    return run(kind, async () => {
      let request = await describe();
      try {
        const earlier = lost.current;
        // What may come twice has only asked something: nothing hangs on it.
        const mayBeThere = earlier && earlier.write.outcome !== 'repeatable';
        const found = mayBeThere && (await findLostWrite(cache, earlier.write));
        if (mayBeThere && found !== undefined) {
          if (lost.current === earlier) earlier.take(found);
          if (isSameWrite(earlier.write, request.write)) return undefined;
          if (earlier.isCreation && request.isCreation) return undefined;
          request = await describe(await readAgain(kind));
        }
        forgetLost();
        const { settle = settleWrite, contract } = request;
        const answer = readAnswer(contract, await settle(cache, request.write));
        return () => ending.onDone(answer, false);
      } catch (error) {
        ending.onFailed(error);
        if (isAnswerLost(error)) lost.current ??= follow(kind, request, ending);
        if (isOutdated(kind, error)) await readAgain(kind);
        return undefined;
      }
    });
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
        // Whether there is a project, its user asks himself.
        if (error && kind !== 'apply') onFailed(error);
        void readAgain(kind);
      },
      onRefused(error) {
        forgetLost();
        // Only the engineering review asks what may come twice, and it explains a refusal by the service's own words.
        onFailed(error instanceof ApiError ? new DetailedApiError(error) : error);
        if (isOutdated(kind, error)) void readAgain(kind);
      },
    });
    return { ...followed, isCreation, take };
  }

  /** After a failure, which is what counts when this fails too. */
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

/** Whether the import is another one by now than the user sees, as far as anybody can be asked. */
function isOutdated(kind: ImportWrite, error: unknown): boolean {
  // An answer that nobody understands doesn't tell what was done.
  if (!(error instanceof ApiError)) return true;
  if (error.status === 0) return false;
  return kind === 'apply' || error.code === 'REVIEW_REVISION_STALE' || isAnswerLost(error);
}

/** Whatever state of the import they were made on. */
function isSameWrite(one: ServerWrite, other: ServerWrite): boolean {
  return describeContent(one) === describeContent(other);
}

function describeContent({ path, body }: ServerWrite): string {
  const content = Object.entries(body).filter(([name]) => !/^expected|Hash$/.test(name));
  return canonicalJson([path, Object.fromEntries(content)]);
}
