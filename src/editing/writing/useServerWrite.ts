import { hashKey, useMutation, useQueryClient } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import type { ApiPath } from '../../core/api/apiPath.ts';
import { type FollowedWrite, followLostWrite } from '../../core/api/followLostWrite.ts';
import { isAnswerLost } from '../../core/api/isAnswerLost.ts';
import { joinRunning, trackRunning, wasJoined } from '../../core/api/joinRunning.ts';
import { lateRecords } from '../../core/api/lateRecords.ts';
import { queryFamily } from '../../core/api/queryKeys.ts';
import { readUserId } from '../../core/api/readUserId.ts';
import { type Changed, refreshAfterWrite } from '../../core/api/refreshQueries.ts';
import {
  prepareFailureNote,
  reportFailedWrite,
  reportFailureInList,
} from '../../core/api/reportFailedWrite.ts';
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
   * Set for lists in which users change several records in quick succession. If the user doesn't repeat a failed write
   * but goes on with another one, a note on every screen reports the failure. The search for a lost write goes on even
   * after the list was closed, so these writes must not be 'repeatable'.
   */
  readonly isList?: boolean;
}

interface Sending {
  readonly write: ServerWrite;
  /**
   * `send` as it was when the user made the change. If the write has to wait, the screen may show newer data by then.
   */
  readonly sendIt: Send | undefined;
}

/** A failure that the screen shows. */
interface Failure {
  readonly write: ServerWrite;
  readonly report: () => void;
}

interface Outcome {
  readonly running: readonly ServerWrite[];
  readonly isDone: boolean;
  readonly error: Error | null;
  /** The write that has failed with `error`, for a retry. */
  readonly variables: ServerWrite | undefined;
}

/** The lost writes of all lists, by path. Outlives the lists, so that one that is opened later takes over the search. */
const followedInLists = new Map<string, FollowedWrite>();

const idle: Outcome = { running: [], isDone: false, error: null, variables: undefined };

export type ServerWriting = ReturnType<typeof useServerWrite>;

/**
 * Sends the writes of an online screen. A write ends once its outcome is known and the changed data has been
 * refetched, even if it was refused. Until then, a second click on the same write is ignored. Different writes run
 * side by side. A failure is visible while others are still running, and stays visible even if these succeed.
 */
export function useServerWrite(
  changed: Changed,
  { name = changed, send, onAnswer, isList = false }: Options = {},
) {
  const cache = useQueryClient();
  const [outcome, setOutcome] = useState(idle);
  const running = useRef(new Map<string, Promise<unknown>>());
  /** Writes whose answer was lost, by path. */
  const followed = useRef(isList ? followedInLists : new Map<string, FollowedWrite>());
  const shownFailure = useRef<Failure>(undefined);
  const isShown = useIsShown(stopFollowing);
  const renewCopy = useCopyRenewal(changed);
  const { mutateAsync: run, reset: letGo } = useMutation<unknown, Error, Sending>({
    mutationKey: [name],
    async mutationFn({ write, sendIt }) {
      await nextPaint();
      const answer = await settleWrite(cache, write, sendIt);
      await take(answer, write);
      return answer;
    },
    onSettled: (_answer, error, { write }) => refresh(write.path, error),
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
    const begunAt = performance.now();
    const removeCorrected = () =>
      lateRecords.removeFailures(
        ({ userId, isCorrectedBy }) => userId === note.userId && isCorrectedBy?.(write, begunAt),
      );
    const sending = sendAfterLast(write).then(
      (answer) => {
        removeCorrected();
        end(write, (last) => ({ ...last, isDone: true }));
        return answer;
      },
      (error: Error) => {
        end(write, (last) => ({ ...last, error, variables: write }));
        // If the user has returned and sent the write again, the new screen handles the failure.
        if (!isShown.current && wasJoined(write)) throw error;
        if (isAnswerLost(error) && (isShown.current || isList)) follow(write, callbacks, removeCorrected);
        if (isList) {
          const isCorrectedBy = (next: ServerWrite, at: number) => at > begunAt && isRepeatedBy(next, write);
          const report = () => void reportFailureInList(cache, write, error, { ...note, isCorrectedBy });
          if (isShown.current) replaceFailure(write, { write, report });
          else report();
        } else if (!isShown.current && !write.changesNothing) {
          void reportFailedWrite(cache, write, error, note, (answer) => finishLate(answer, write, callbacks));
        }
        throw error;
      },
    );
    running.current.set(id, sending);
    return sending;
  }

  function begin(write: ServerWrite) {
    if (running.current.size === 0 || shownFailure.current?.write.path === write.path) replaceFailure(write);
    setOutcome((last) => {
      // A write to the same path repeats the failed one, or corrects it.
      const isFailureKept = last.running.length > 0 && last.variables?.path !== write.path;
      return { ...(isFailureKept ? last : idle), running: [...last.running, write] };
    });
  }

  /** Reports the failure that the screen stops showing, unless `next` repeats the failed write. */
  function replaceFailure(next: ServerWrite, failure?: Failure) {
    const last = shownFailure.current;
    shownFailure.current = failure;
    if (last && !isRepeatedBy(next, last.write)) last.report();
  }

  async function sendAfterLast(write: ServerWrite): Promise<unknown> {
    const last = followed.current.get(write.path);
    // In a list, a write to the same path may change another field. The search for the earlier one then goes on.
    if (!last || (isList && !isRepeatedBy(write, last.write))) return runOnce(write);
    followed.current.delete(write.path);
    const stopped = last.stop();
    if (identify(last.write) === identify(write)) return runOnce(write);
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
      return run({ write: next, sendIt: send });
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

  function follow(write: ServerWrite, callbacks: WriteCallbacks, removeCorrected: () => void) {
    const writerId = readUserId(cache);
    const listener = {
      async onFound(answer: unknown) {
        if (readUserId(cache) !== writerId) return;
        followed.current.delete(write.path);
        removeCorrected();
        // A late preview is dropped, since the user may have requested something else in the meantime.
        if (changed === 'preview') {
          return setOutcome((last) => (last.variables === write ? { ...idle, running: last.running } : last));
        }
        await finishLate(answer, write, callbacks);
      },
      onMissing(error: Error | undefined) {
        if (error) {
          setOutcome((last) => (last.variables === write && last.error ? { ...last, error } : last));
          callbacks.onExplained?.(error);
        }
        void refreshAfterWrite(cache, changed, write.path, null);
      },
      onRefused(error: unknown) {
        followed.current.delete(write.path);
        setOutcome((last) => (last.variables === write ? { ...last, error: error as Error } : last));
        callbacks.onError?.(error);
      },
    };
    followed.current.set(write.path, followLostWrite(cache, write, listener, send));
  }

  /** Completes a write that had seemed to fail but was stored. */
  async function finishLate(answer: unknown, write: ServerWrite, callbacks: WriteCallbacks) {
    if (shownFailure.current?.write === write) shownFailure.current = undefined;
    // Until the screen shows the result, another click must not send the write again.
    await trackRunning(cache, write, showFound(answer, write));
    setOutcome((last) =>
      last.variables === write ? { ...idle, running: last.running, isDone: true } : last,
    );
    if (!wasJoined(write)) tellSuccess(answer, callbacks, true);
  }

  async function showFound(answer: unknown, write: ServerWrite): Promise<unknown> {
    await take(answer, write);
    void cache.invalidateQueries({ queryKey: queryFamily('remaining-work') });
    await refresh(write.path, null);
    return answer;
  }

  function stopFollowing() {
    // Closed lists keep searching.
    if (isList) return;
    for (const write of followed.current.values()) void write.stop();
    followed.current.clear();
  }

  function tellSuccess(answer: unknown, { onStored, onSuccess }: WriteCallbacks, isLate: boolean) {
    const isAll = onStored?.(answer) !== false;
    if (isAll && isShown.current) onSuccess?.(answer, isLate);
  }

  /** Whether the earlier write is stored. Also true if that can't be found out, since it may be stored. */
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
        setOutcome((now) => ({ ...now, error: error as Error }));
        ifShown(() => callbacks.onError?.(error));
      }
    }
    ifShown(callbacks.onSettled);
  }

  const status = statusOf(outcome);
  // While `isThere` searches for the failed write, the user waits for the new one.
  const isSearched = outcome.running.some((write) => write === outcome.variables);
  useOpenWrite(stageOf(status, changed));
  return {
    status,
    isPending: status === 'pending',
    isSuccess: status === 'success',
    /** Also set while other writes are running, since the user may leave the screen before they end. */
    error: isSearched ? null : outcome.error,
    variables: outcome.variables,
    /** Whether a write to this path is running. Lists use this, so that a slow write only blocks its own row. */
    isRunning: (path: ApiPath) => outcome.running.some((write) => write.path === path),
    mutate,
    mutateAsync: (write: ServerWrite) => mutateAsync(write),
    /** Searches for the last write to this path if its answer was lost. Returns whether it is or may be stored. */
    async mayBeStored(path: ApiPath): Promise<boolean> {
      const last = followed.current.get(path);
      return last !== undefined && isThere(last);
    },
    reset() {
      stopFollowing();
      shownFailure.current = undefined;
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

function statusOf({ running, error, isDone }: Outcome): 'idle' | 'pending' | 'success' | 'error' {
  if (running.length > 0) return 'pending';
  if (error) return 'error';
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
