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
  /**
   * Resolves once the write has ended, with the last one that the server has stored: the write itself or, if it has
   * failed, one that it had waited for.
   */
  readonly stored: Promise<ServerWrite | undefined>;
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
  if (last.content !== content) return trackRunning(cache, write, runAfter(cache, last, write, run), last);
  joinedWrites.add(last.asked);
  last.asked = write;
  return last.answer;
}

/** Counts a write as running until `answer` is settled. `earlier` is the write after which it runs. */
export function trackRunning(
  cache: QueryClient,
  write: ServerWrite,
  answer: Promise<unknown>,
  earlier?: RunningWrite,
): Promise<unknown> {
  const { all, place, content } = locate(cache, write);
  const stored = answer.then(
    () => write,
    () => earlier?.stored,
  );
  const own = { content, answer, asked: write, stored };
  all.set(place, own);
  const forget = () => all.get(place) === own && all.delete(place);
  answer.then(forget, forget);
  return answer;
}

/**
 * Runs a change after the user's earlier change of the same record. Otherwise, the earlier one might arrive last, or
 * the server would report a conflict with the user's own change.
 */
async function runAfter(
  cache: QueryClient,
  earlier: RunningWrite,
  write: ServerWrite,
  run: Run,
): Promise<unknown> {
  // The objects of an import share its version. Changes of different ones can't revert each other, so they wait, too.
  // Each keeps the version that the user has seen, in case a colleague changes its object in the meantime.
  const isOtherObject = countDifferences(write.body.ids, earlier.asked.body.ids) > 0;
  if (!isOtherObject && mayRevert(write, earlier.asked)) return run(write);
  const writerId = readUserId(cache);
  const stored = await earlier.stored;
  if (readUserId(cache) !== writerId) throw new WriterGone();
  return run(stored && !mayRevert(write, stored) ? continueFrom(cache, stored, write) : write);
}

/**
 * Whether several values differ. The form may then not have shown the earlier change yet, and would revert it. The
 * server refuses one of the two because of its version.
 */
function mayRevert({ body }: ServerWrite, earlier: ServerWrite): boolean {
  const { version, ...values } = body;
  return (
    version !== undefined && countDifferences({ ...values, version: earlier.body.version }, earlier.body) > 1
  );
}

/** Counts the values in which two bodies differ. Different lists count as many, since each entry may be a value. */
function countDifferences(one: unknown, other: unknown): number {
  if (hashKey([one]) === hashKey([other])) return 0;
  if (Array.isArray(one)) return Number.POSITIVE_INFINITY;
  if (Object(one) !== one || Object(other) !== other) return 1;
  const names = Object.keys({ ...Object(one), ...Object(other) });
  return names.reduce((sum, name) => sum + countDifferences(Object(one)[name], Object(other)[name]), 0);
}

function locate(cache: QueryClient, { method, path, body, versionOf }: ServerWrite) {
  const all = runningWrites.get(cache) ?? new Map<string, RunningWrite>();
  runningWrites.set(cache, all);
  // These identify a click, or a visit of the screen, and not what the user has entered.
  const { requestId, idempotencyKey, ...fields } = body;
  const content = hashKey([method, path, fields]);
  // Several creations at one path stand side by side. Of all other writes to a record, only the last one can be
  // joined: a box that was checked, unchecked and checked again must end up checked.
  const place = hashKey([readUserId(cache), versionOf, method === 'POST' && content]);
  return { all, place, content };
}

/** Sends a write like `settleWrite`, but only once at a time. */
export const settleOnce: typeof settleWrite = (cache, write, send) =>
  joinRunning(cache, write, (next) => settleWrite(cache, next, send));

/** Whether the same write was sent again while this one was running. The later one then reports the outcome. */
export function wasJoined(write: ServerWrite): boolean {
  return joinedWrites.has(write);
}
