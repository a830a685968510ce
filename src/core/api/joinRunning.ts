import { hashKey, type QueryClient } from '@tanstack/react-query';
import { readUserId } from './readUserId.ts';
import { continueFrom } from './sendWithVersionRetry.ts';
import type { ServerWrite } from './serverWrite.ts';
import { settleWrite, WriterGone } from './settleWrite.ts';

interface RunningWrite {
  readonly content: string;
  readonly answer: Promise<unknown>;
  /** The last write that waits for this answer. */
  asked: ServerWrite;
}

const runningWrites = new WeakMap<QueryClient, Map<string, RunningWrite>>();
const joinedWrites = new WeakSet<ServerWrite>();

type Run = (write: ServerWrite) => Promise<unknown>;

/**
 * Runs a write, unless the user's same write is still running: then waits for that one. Users leave a screen while
 * it saves, return, and send again what still looks unsaved, or correct it first.
 */
export function joinRunning(cache: QueryClient, write: ServerWrite, run: Run): Promise<unknown> {
  const { all, place, content } = locate(cache, write);
  const last = all.get(place);
  if (write.changesNothing || !last) return trackRunning(cache, write, run(write));
  if (last.content !== content) return trackRunning(cache, write, runAfter(cache, last, write, run));
  joinedWrites.add(last.asked);
  last.asked = write;
  return last.answer;
}

/** Counts a write as running until `answer` is settled. */
export function trackRunning(
  cache: QueryClient,
  write: ServerWrite,
  answer: Promise<unknown>,
): Promise<unknown> {
  const { all, place, content } = locate(cache, write);
  const own = { content, answer, asked: write };
  all.set(place, own);
  const forget = () => all.get(place) === own && all.delete(place);
  answer.then(forget, forget);
  return answer;
}

/**
 * Runs a change after the user's earlier change at the same path. Otherwise, the earlier one might arrive last, or
 * the server would report a conflict with the user's own change.
 */
async function runAfter(
  cache: QueryClient,
  { answer, asked }: RunningWrite,
  write: ServerWrite,
  run: Run,
): Promise<unknown> {
  // If several values differ, the form may not have shown the earlier change yet, and would revert it. The server
  // then refuses one of the two because of its version.
  if ('version' in write.body && countDifferences(write.body, asked.body) > 1) return run(write);
  const writerId = readUserId(cache);
  const isStored = await answer.then(
    () => true,
    () => false,
  );
  if (readUserId(cache) !== writerId) throw new WriterGone();
  return run(isStored ? continueFrom(cache, asked, write) : write);
}

/** Counts the values in which two bodies differ. Different lists count as many, since each entry may be a value. */
function countDifferences(one: unknown, other: unknown): number {
  if (hashKey([one]) === hashKey([other])) return 0;
  if (Array.isArray(one)) return Number.POSITIVE_INFINITY;
  if (Object(one) !== one || Object(other) !== other) return 1;
  const names = Object.keys({ ...Object(one), ...Object(other) });
  return names.reduce((sum, name) => sum + countDifferences(Object(one)[name], Object(other)[name]), 0);
}

function locate(cache: QueryClient, { method, path, body }: ServerWrite) {
  const all = runningWrites.get(cache) ?? new Map<string, RunningWrite>();
  runningWrites.set(cache, all);
  // These identify a click, or a visit of the screen, and not what the user has entered.
  const { requestId, idempotencyKey, ...fields } = body;
  const content = hashKey([method, fields]);
  // Several creations at one path stand side by side. Of all other writes to a path, only the last one can be joined:
  // a box that was checked, unchecked and checked again must end up checked.
  const place = hashKey([readUserId(cache), path, method === 'POST' && content]);
  return { all, place, content };
}

/** Sends a write like `settleWrite`, but only once at a time. */
export const settleOnce: typeof settleWrite = (cache, write, send) =>
  joinRunning(cache, write, (next) => settleWrite(cache, next, send));

/** Whether the same write was sent again while this one was running. The later one then reports the outcome. */
export function wasJoined(write: ServerWrite): boolean {
  return joinedWrites.has(write);
}
