import { hashKey, useMutation, useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef, useState } from 'react';
import type { ApiPath } from '../../core/api/apiPath.ts';
import { type FollowedWrite, followLostWrite } from '../../core/api/followLostWrite.ts';
import { isAnswerLost } from '../../core/api/isAnswerLost.ts';
import { queryFamily } from '../../core/api/queryKeys.ts';
import { type Changed, refreshAfterWrite } from '../../core/api/refreshQueries.ts';
import { LONG_REQUEST_TIMEOUT_MS, REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import type { ServerWrite } from '../../core/api/serverWrite.ts';
import { type Send, settleWrite, watchReplaced } from '../../core/api/settleWrite.ts';
import { nextPaint } from '../../core/platform/nextPaint.ts';
import { wait } from '../../core/platform/wait.ts';
import { useOpenWrite } from './openWrites.ts';
import { useCopyRenewal } from './useCopyRenewal.ts';

/**
 * They run once what was written has been read anew. A write that has failed may turn out to be stored as soon as the
 * server is back in reach: then those of a success follow those of the failure.
 */
export interface WriteCallbacks {
  /**
   * Comes first, also once the screen is gone: for what outlives it, such as a draft. False says that something else was
   * typed since: then `onSuccess` stays out.
   */
  readonly onStored?: (answer: unknown) => unknown;
  /** These run only while the screen is there. A late success is one after a failure: its user may be busy elsewhere. */
  readonly onSuccess?: (answer: unknown, isLate: boolean) => void;
  readonly onError?: (error: unknown) => void;
  /** More has become known of the failure: for who shows it himself. */
  readonly onExplained?: (error: unknown) => void;
  readonly onSettled?: () => void;
  /**
   * For what creates something: as long as nobody knows what became of the one before, it is asked for first. If that is
   * there, this one isn't sent, and the callbacks of the one before tell of it.
   */
  readonly isCreation?: boolean;
  /** What people call what it creates. */
  readonly createdName?: string | undefined;
  /** The page of that; else it is found where it was written. */
  readonly pathOfCreated?: ((answer: unknown) => string) | undefined;
}

interface Options {
  /** Lets `useIsMutating` tell that it runs. */
  readonly name?: string;
  /** In place of sending it as it is. */
  readonly send?: Send;
  /** Takes what the server holds now, before anything is read anew. */
  readonly onAnswer?: (answer: unknown, write: ServerWrite) => unknown;
}

interface Outcome {
  readonly running: readonly ServerWrite[];
  readonly isDone: boolean;
  readonly error: Error | null;
  /** What the outcome is about, for a repeat. */
  readonly variables: ServerWrite | undefined;
}

const idle: Outcome = { running: [], isDone: false, error: null, variables: undefined };

export type ServerWriting = ReturnType<typeof useServerWrite>;

/**
 * Every write of an online screen. It ends with what became of it, when what it changes has been read anew, also after a
 * refusal. Pressed again meanwhile, the same write is sent once; another one goes its own way, and the failure of either
 * shows.
 */
export function useServerWrite(changed: Changed, { name = changed, send, onAnswer }: Options = {}) {
  const cache = useQueryClient();
  const [outcome, setOutcome] = useState(idle);
  const running = useRef(new Map<string, Promise<unknown>>());
  /** Those whose answer got lost, by their path. */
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
    onSettled: (_answer, error, { path }) =>
      // What was written is known by then: nobody waits much longer for the rest of the screen.
      Promise.race([refreshAfterWrite(cache, changed, path, error), wait(REQUEST_TIMEOUT_MS)]),
  });

  async function take(answer: unknown, write: ServerWrite) {
    renewCopy(write.path, answer);
    await onAnswer?.(answer, write);
  }

  function mutateAsync(asked: ServerWrite, callbacks: WriteCallbacks = {}): Promise<unknown> {
    // What is checked against a whole network takes its time, and changes nothing.
    const write = changed === 'preview' ? { ...asked, timeoutMs: LONG_REQUEST_TIMEOUT_MS } : asked;
    const id = identify(write);
    const same = running.current.get(id);
    if (same) return same;
    begin(write);
    const sending = sendAfterLast(write).then(
      (answer) => {
        end(write, (last) => ({ ...last, isDone: true }));
        return answer;
      },
      (error: Error) => {
        end(write, (last) => ({ ...last, error, variables: write }));
        if (isAnswerLost(error) && isShown.current) follow(write, callbacks);
        throw error;
      },
    );
    running.current.set(id, sending);
    return sending;
  }

  function begin(write: ServerWrite) {
    setOutcome((last) => ({
      ...(last.running.length > 0 ? last : idle),
      running: [...last.running, write],
      variables: write,
    }));
  }

  async function sendAfterLast(write: ServerWrite): Promise<unknown> {
    const last = followed.current.get(write.path);
    followed.current.delete(write.path);
    const stopped = last?.stop();
    if (!last || identify(last.write) === identify(write)) return run(write);
    // Another one mustn't be overtaken by it.
    await stopped;
    const answer = await run(write);
    watchReplaced(cache, last.write, write);
    return answer;
  }

  function end(write: ServerWrite, change: (last: Outcome) => Outcome) {
    running.current.delete(identify(write));
    // The cache forgets what was sent, which may be a secret, as soon as nobody watches it. Only a repeat needs it here.
    if (running.current.size === 0) letGo();
    setOutcome((last) => {
      const next = { ...change(last), running: last.running.filter((one) => one !== write) };
      return next.running.length > 0 || next.error ? next : { ...next, variables: undefined };
    });
  }

  function follow(write: ServerWrite, callbacks: WriteCallbacks) {
    const readAnew = () => refreshAfterWrite(cache, changed, write.path, null);
    const listener = {
      async onFound(answer: unknown) {
        followed.current.delete(write.path);
        // Something else may be asked by now, and a preview tells nothing of that.
        if (changed === 'preview') return setOutcome((last) => (last.variables === write ? idle : last));
        await take(answer, write);
        void cache.invalidateQueries({ queryKey: queryFamily('remaining-work') });
        await readAnew();
        setOutcome((last) => (last.variables === write ? { ...idle, isDone: true } : last));
        tellSuccess(answer, callbacks, true);
      },
      onMissing(error: Error | undefined) {
        if (error) {
          setOutcome((last) => (last.variables === write && last.error ? { ...last, error } : last));
          callbacks.onExplained?.(error);
        }
        void readAnew();
      },
      onRefused(error: unknown) {
        followed.current.delete(write.path);
        setOutcome((last) => (last.variables === write ? { ...last, error: error as Error } : last));
        callbacks.onError?.(error);
      },
    };
    followed.current.set(write.path, followLostWrite(cache, write, listener, send));
  }

  function stopFollowing() {
    for (const write of followed.current.values()) void write.stop();
    followed.current.clear();
  }

  function tellSuccess(answer: unknown, { onStored, onSuccess }: WriteCallbacks, isLate: boolean) {
    const isAll = onStored?.(answer) !== false;
    if (isAll && isShown.current) onSuccess?.(answer, isLate);
  }

  /** Asks for the creation before another one. As long as nobody knows, it may be there. */
  async function isThere(last: FollowedWrite, next: ServerWrite): Promise<boolean> {
    setOutcome((now) => ({ ...now, running: [...now.running, next] }));
    const finding = await last.ask();
    setOutcome((now) => ({ ...now, running: now.running.filter((write) => write !== next) }));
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
    if (!last || !(await isThere(last, write))) {
      try {
        tellSuccess(await mutateAsync(write, callbacks), callbacks, false);
      } catch (error) {
        // Also an answer that breaks its contract.
        setOutcome((now) => ({ ...now, error: error as Error }));
        ifShown(() => callbacks.onError?.(error));
      }
    }
    ifShown(callbacks.onSettled);
  }

  const status = statusOf(outcome);
  useOpenWrite(stageOf(status, changed));
  return {
    status,
    isPending: status === 'pending',
    isSuccess: status === 'success',
    error: status === 'error' ? outcome.error : null,
    variables: outcome.variables,
    /** For a list: one row that hangs holds up no other. */
    isRunning: (path: ApiPath) => outcome.running.some((write) => write.path === path),
    mutate,
    mutateAsync: (write: ServerWrite) => mutateAsync(write),
    reset() {
      stopFollowing();
      setOutcome(({ running }) => ({ ...idle, running }));
    },
  };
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
  return hashKey([method, path, body]);
}

function useIsShown(onGone: () => void) {
  const isShown = useRef(false);
  const latest = useRef(onGone);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
      latest.current();
    };
  }, []);
  return isShown;
}
