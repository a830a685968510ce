import { hashKey, useMutation, useQueryClient } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import type { ApiPath } from '../../core/api/apiPath.ts';
import { type FollowedWrite, followLostWrite } from '../../core/api/followLostWrite.ts';
import { isAnswerLost } from '../../core/api/isAnswerLost.ts';
import { joinRunning, trackRunning, wasJoined } from '../../core/api/joinRunning.ts';
import { queryFamily } from '../../core/api/queryKeys.ts';
import { type Changed, refreshAfterWrite } from '../../core/api/refreshQueries.ts';
import { prepareFailureNote, reportFailedWrite } from '../../core/api/reportFailedWrite.ts';
import { LONG_REQUEST_TIMEOUT_MS, REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import type { ServerWrite } from '../../core/api/serverWrite.ts';
import { type Send, settleWrite, watchReplaced } from '../../core/api/settleWrite.ts';
import { nextPaint } from '../../core/platform/nextPaint.ts';
import { wait } from '../../core/platform/wait.ts';
import { useOpenWrite } from './openWrites.ts';
import { useCopyRenewal } from './useCopyRenewal.ts';
import { useIsShown } from './useIsShown.ts';

/**
 * Called once the changed data has been refetched. A write that seemed to have failed may turn out to be stored
 * when the server is reachable again. The callbacks for a success then follow those for the failure.
 */
export interface WriteCallbacks {
  /**
   * Called first, even if the screen is closed: for data that outlives it, such as a draft. Returns false if the
   * user has typed something else since. `onSuccess` isn't called then.
   */
  readonly onStored?: (answer: unknown) => unknown;
  /**
   * This and the following callbacks are only called while the screen is open. `isLate` is whether the write had
   * seemed to fail before: the user may be doing something else by now.
   */
  readonly onSuccess?: (answer: unknown, isLate: boolean) => void;
  readonly onError?: (error: unknown) => void;
  /** Called when more is known about a failure, for callers that show the error themselves. */
  readonly onExplained?: (error: unknown) => void;
  readonly onSettled?: () => void;
  /**
   * Whether the write creates a record. If the outcome of an earlier creation is unknown, the server is searched
   * for it first. If it is or may be stored, this write isn't sent, and the callbacks of the earlier one report the
   * result.
   */
  readonly isCreation?: boolean;
  /** The name that users see for the created record. */
  readonly createdName?: string | undefined;
  /** The page of the created record; by default, the page on which the write was started. */
  readonly pathOfCreated?: ((answer: unknown) => string) | undefined;
}

interface Options {
  /** Mutation key, with which `useIsMutating` can find the write. */
  readonly name?: string;
  /** Sends the write in another way, for example with another body. */
  readonly send?: Send;
  /** Receives the answer before any data is refetched. */
  readonly onAnswer?: (answer: unknown, write: ServerWrite) => unknown;
  /**
   * Whether a record still lacks what a failed write would have changed. The failure then also stays when the user
   * writes other records. For lists in which users change several records in quick succession.
   */
  readonly isStillOpen?: (failed: ServerWrite) => boolean;
}

interface Failure {
  /** The failed write, for a retry. */
  readonly write: ServerWrite;
  readonly error: Error;
}

interface Outcome {
  readonly running: readonly ServerWrite[];
  readonly isDone: boolean;
  /** Screens show the last one. Lists that show errors at each record use `errorOf`. */
  readonly failures: readonly Failure[];
}

const idle: Outcome = { running: [], isDone: false, failures: [] };

export type ServerWriting = ReturnType<typeof useServerWrite>;

/**
 * Sends the writes of an online screen. A write ends once its outcome is known and the changed data has been
 * refetched, even if it was refused. Until then, a second click on the same write is ignored. Different writes run
 * side by side. A failure is visible while others are still running, and stays visible even if these succeed. Once
 * none is running, the next write clears it, unless `isStillOpen` keeps it.
 */
export function useServerWrite(
  changed: Changed,
  { name = changed, send, onAnswer, isStillOpen = () => false }: Options = {},
) {
  const cache = useQueryClient();
  const [outcome, setOutcome] = useState(idle);
  const running = useRef(new Map<string, Promise<unknown>>());
  /** Writes whose answer was lost, by path. */
  const followed = useRef(new Map<string, FollowedWrite>());
  const isShown = useIsShown(stopFollowing);
  const renewCopy = useCopyRenewal(changed);
  const { mutateAsync: run, reset: letGo } = useMutation<unknown, Error, ServerWrite>({
    mutationKey: [name],
    async mutationFn(write) {
      await nextPaint();
      const answer = await settleWrite(cache, write, send);
      await take(answer, write);
      return answer;
    },
    onSettled: (_answer, error, { path }) => refresh(path, error),
  });

  /** Refetches what a write has changed. Stops waiting early, since the outcome of the write is already known. */
  async function refresh(path: ApiPath, error: unknown) {
    await Promise.race([refreshAfterWrite(cache, changed, path, error), wait(REQUEST_TIMEOUT_MS)]);
  }

  async function take(answer: unknown, write: ServerWrite) {
    renewCopy(write.path, answer);
    await onAnswer?.(answer, write);
  }

  function mutateAsync(asked: ServerWrite, callbacks: WriteCallbacks = {}): Promise<unknown> {
    // The server checks a preview against a whole network, which takes long. Waiting is safe, since a preview
    // changes nothing.
    const write =
      changed === 'preview' ? { ...asked, timeoutMs: LONG_REQUEST_TIMEOUT_MS, changesNothing: true } : asked;
    const id = identify(write);
    const same = running.current.get(id);
    if (same) return same;
    begin(write);
    const note = prepareFailureNote(cache);
    const sending = sendAfterLast(write).then(
      (answer) => {
        end(write, (last) => ({ ...last, isDone: true }));
        return answer;
      },
      (error: Error) => {
        end(write, (last) => ({ ...last, failures: [...last.failures, { write, error }] }));
        if (isShown.current) {
          if (isAnswerLost(error)) follow(write, callbacks);
        } else if (!write.changesNothing) {
          void reportFailedWrite(cache, write, error, note, (answer) => finishLate(answer, write, callbacks));
        }
        throw error;
      },
    );
    running.current.set(id, sending);
    return sending;
  }

  function begin(write: ServerWrite) {
    setOutcome(({ running, failures }) => ({
      running: [...running, write],
      isDone: false,
      failures: failures.filter(
        ({ write: failed }) => !isRepeatedBy(write, failed) && (running.length > 0 || isStillOpen(failed)),
      ),
    }));
  }

  /** Has no effect if the failure has been cleared in the meantime. */
  function explain(write: ServerWrite, error: Error) {
    setOutcome((last) => ({
      ...last,
      failures: last.failures.map((failure) => (failure.write === write ? { write, error } : failure)),
    }));
  }

  async function sendAfterLast(write: ServerWrite): Promise<unknown> {
    const last = followed.current.get(write.path);
    followed.current.delete(write.path);
    const stopped = last?.stop();
    if (!last || identify(last.write) === identify(write)) return runOnce(write);
    // A repetition of the earlier write must not arrive after this one.
    await stopped;
    const answer = await runOnce(write);
    watchReplaced(cache, last.write, write);
    return answer;
  }

  async function runOnce(write: ServerWrite): Promise<unknown> {
    let isOwn = false;
    const answer = await joinRunning(cache, write, (next) => {
      isOwn = true;
      return run(next);
    });
    // If another screen has sent the write, only that one has received the answer so far.
    if (!isOwn) await onAnswer?.(answer, write);
    return answer;
  }

  function end(write: ServerWrite, change: (last: Outcome) => Outcome) {
    running.current.delete(identify(write));
    // Makes the cache forget the sent write, which may contain a secret. The copy in `variables` is only kept for a
    // retry.
    if (running.current.size === 0) letGo();
    setOutcome((last) => ({ ...change(last), running: last.running.filter((one) => one !== write) }));
  }

  function follow(write: ServerWrite, callbacks: WriteCallbacks) {
    const listener = {
      async onFound(answer: unknown) {
        followed.current.delete(write.path);
        // A late preview is dropped, since the user may have requested something else in the meantime.
        if (changed === 'preview') {
          return setOutcome((last) => ({ ...last, failures: withoutFailure(last, write) }));
        }
        await finishLate(answer, write, callbacks);
      },
      onMissing(error: Error | undefined) {
        if (error) {
          explain(write, error);
          callbacks.onExplained?.(error);
        }
        void refreshAfterWrite(cache, changed, write.path, null);
      },
      onRefused(error: unknown) {
        followed.current.delete(write.path);
        explain(write, error as Error);
        callbacks.onError?.(error);
      },
    };
    followed.current.set(write.path, followLostWrite(cache, write, listener, send));
  }

  /** Completes a write that had seemed to fail but was stored. */
  async function finishLate(answer: unknown, write: ServerWrite, callbacks: WriteCallbacks) {
    // Until the screen shows the result, another click must not send the write again.
    await trackRunning(cache, write, showFound(answer, write));
    setOutcome((last) => {
      const failures = withoutFailure(last, write);
      return failures.length < last.failures.length ? { ...last, failures, isDone: true } : last;
    });
    if (!wasJoined(write)) tellSuccess(answer, callbacks, true);
  }

  async function showFound(answer: unknown, write: ServerWrite): Promise<unknown> {
    await take(answer, write);
    void cache.invalidateQueries({ queryKey: queryFamily('remaining-work') });
    await refresh(write.path, null);
    return answer;
  }

  function stopFollowing() {
    for (const write of followed.current.values()) void write.stop();
    followed.current.clear();
  }

  function tellSuccess(answer: unknown, { onStored, onSuccess }: WriteCallbacks, isLate: boolean) {
    const isAll = onStored?.(answer) !== false;
    if (isAll && isShown.current) onSuccess?.(answer, isLate);
  }

  /** Whether the earlier creation is stored. Also true if that can't be found out, since it may be stored. */
  async function isThere(last: FollowedWrite): Promise<boolean> {
    setOutcome((now) => ({ ...now, running: [...now.running, last.write] }));
    const finding = await last.ask();
    setOutcome((now) => ({ ...now, running: now.running.filter((write) => write !== last.write) }));
    return finding === 'FOUND' || finding === 'AWAY';
  }

  function mutate(write: ServerWrite, callbacks: WriteCallbacks = {}): void {
    if (running.current.has(identify(write))) return;
    const { pathname, search } = window.location;
    const { createdName, pathOfCreated = () => pathname + search } = callbacks;
    void carryOut({ ...write, createdName, pageOf: pathOfCreated }, callbacks);
  }

  async function carryOut(write: ServerWrite, callbacks: WriteCallbacks) {
    const ifShown = (step?: () => void) => isShown.current && step?.();
    const last = callbacks.isCreation && followed.current.get(write.path);
    if (!last || !(await isThere(last))) {
      try {
        const answer = await mutateAsync(write, callbacks);
        if (isShown.current || !wasJoined(write)) tellSuccess(answer, callbacks, false);
      } catch (error) {
        // Also shows errors that a callback throws, because the answer violates its contract.
        setOutcome((now) =>
          now.failures.some((failure) => failure.error === error)
            ? now
            : { ...now, failures: [...now.failures, { write, error: error as Error }] },
        );
        ifShown(() => callbacks.onError?.(error));
      }
    }
    ifShown(callbacks.onSettled);
  }

  const status = statusOf(outcome);
  // While `isThere` searches for the failed write, the user waits for the new one.
  const shown = outcome.failures.findLast(({ write }) => !outcome.running.includes(write));
  useOpenWrite(stageOf(status, changed));
  return {
    status,
    isPending: status === 'pending',
    isSuccess: status === 'success',
    /** Also set while other writes are running, since the user may leave the screen before they end. */
    error: shown?.error ?? null,
    variables: shown?.write,
    /** The failure of the last write to this record, for lists that show it there. */
    errorOf: (record: ApiPath) => outcome.failures.findLast(({ write }) => write.versionOf === record)?.error,
    /** Whether a write to this path is running. Lists use this, so that a slow write only blocks its own row. */
    isRunning: (path: ApiPath) => outcome.running.some((write) => write.path === path),
    mutate,
    mutateAsync: (write: ServerWrite) => mutateAsync(write),
    reset() {
      stopFollowing();
      setOutcome(({ running }) => ({ ...idle, running }));
    },
  };
}

/**
 * Whether a write repeats or corrects the failed one. Another write to the same record may also change different
 * fields, or a different part of it.
 */
function isRepeatedBy(write: ServerWrite, { path, versionOf, body }: ServerWrite): boolean {
  const { version, ...fields } = body;
  const names = Object.keys(fields);
  const isSamePlace = write.path === path || write.path === versionOf;
  return isSamePlace && (names.length === 0 || names.some((name) => name in write.body));
}

function withoutFailure({ failures }: Outcome, write: ServerWrite): readonly Failure[] {
  return failures.filter((failure) => failure.write !== write);
}

function statusOf({ running, failures, isDone }: Outcome): 'idle' | 'pending' | 'success' | 'error' {
  if (running.length > 0) return 'pending';
  if (failures.length > 0) return 'error';
  return isDone ? 'success' : 'idle';
}

function stageOf(status: ReturnType<typeof statusOf>, changed: Changed) {
  if (status === 'pending') return changed === 'preview' ? 'asking' : 'saving';
  return status === 'error' ? 'failed' : undefined;
}

function identify({ method, path, body }: ServerWrite): string {
  // Each click generates a request id of its own.
  const { requestId, ...content } = body;
  return hashKey([method, path, content]);
}
