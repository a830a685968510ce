import { hashKey, useMutation, useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef, useState } from 'react';
import type { ApiPath } from '../../core/api/apiPath.ts';
import { followLostWrite } from '../../core/api/followLostWrite.ts';
import { isAnswerLost } from '../../core/api/isAnswerLost.ts';
import { queryFamily } from '../../core/api/queryKeys.ts';
import { type Changed, refreshAfterWrite } from '../../core/api/refreshQueries.ts';
import { REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import type { ServerWrite } from '../../core/api/serverWrite.ts';
import { settleWrite } from '../../core/api/settleWrite.ts';
import { nextPaint } from '../../core/platform/nextPaint.ts';
import { wait } from '../../core/platform/wait.ts';
import { useCopyRenewal } from './useCopyRenewal.ts';

/**
 * They run once what was written has been read anew. A write that has failed may turn out to be stored as soon as the
 * server is back in reach: then those of a success follow those of the failure.
 */
export interface WriteCallbacks {
  /** Comes first, also once the screen is gone: for what outlives it, such as a draft. */
  readonly onStored?: (answer: unknown) => void;
  /** These run only while the screen is there. */
  readonly onSuccess?: (answer: unknown) => void;
  readonly onError?: (error: unknown) => void;
  readonly onSettled?: () => void;
}

interface Options {
  /** Lets `useIsMutating` tell that it runs. */
  readonly name?: string;
  /** In place of sending it as it is. */
  readonly send?: (write: ServerWrite) => Promise<unknown>;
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
  /** How to stop asking what became of a lost write, by its path. */
  const followed = useRef(new Map<string, () => void>());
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

  function mutateAsync(write: ServerWrite, callbacks: WriteCallbacks = {}): Promise<unknown> {
    const id = identify(write);
    const same = running.current.get(id);
    if (same) return same;
    followed.current.get(write.path)?.();
    setOutcome((last) => ({
      ...(last.running.length > 0 ? last : idle),
      running: [...last.running, write],
      variables: write,
    }));
    const sending = run(write).then(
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
    const stop = followLostWrite(cache, write, {
      async onFound(answer) {
        await take(answer, write);
        void cache.invalidateQueries({ queryKey: queryFamily('remaining-work') });
        await readAnew();
        setOutcome((last) => (last.variables === write ? { ...idle, isDone: true } : last));
        tellSuccess(answer, callbacks);
      },
      onMissing: readAnew,
    });
    followed.current.set(write.path, stop);
  }

  function stopFollowing() {
    for (const stop of followed.current.values()) stop();
    followed.current.clear();
  }

  function tellSuccess(answer: unknown, { onStored, onSuccess }: WriteCallbacks) {
    onStored?.(answer);
    if (isShown.current) onSuccess?.(answer);
  }

  function mutate(write: ServerWrite, callbacks: WriteCallbacks = {}): void {
    if (running.current.has(identify(write))) return;
    const { onError, onSettled } = callbacks;
    const ifShown = (step: () => void) => isShown.current && step();
    mutateAsync(write, callbacks)
      .then((answer) => tellSuccess(answer, callbacks))
      .catch((error: Error) => {
        // Also an answer that breaks its contract.
        setOutcome((last) => ({ ...last, error }));
        ifShown(() => onError?.(error));
      })
      .finally(() => ifShown(() => onSettled?.()));
  }

  const status = statusOf(outcome);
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
