import { hashKey, type QueryClient } from '@tanstack/react-query';
import { readUserId } from './readUserId.ts';
import type { ServerWrite } from './serverWrite.ts';
import { settleWrite } from './settleWrite.ts';

interface RunningWrite {
  readonly content: string;
  readonly answer: Promise<unknown>;
  /** The last write that waits for this answer. */
  asked: ServerWrite;
}

const runningWrites = new WeakMap<QueryClient, Map<string, RunningWrite>>();
const joinedWrites = new WeakSet<ServerWrite>();

/**
 * Runs a write, unless the user's same write is still running: then waits for that one. Users leave a screen while
 * it saves, return, and send again what still looks unsaved.
 */
export function joinRunning(
  cache: QueryClient,
  write: ServerWrite,
  run: () => Promise<unknown>,
): Promise<unknown> {
  const { all, place, content } = locate(cache, write);
  const last = all.get(place);
  if (write.changesNothing || last?.content !== content) return trackRunning(cache, write, run());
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
  joinRunning(cache, write, () => settleWrite(cache, write, send));

/** Whether the same write was sent again while this one was running. The later one then reports the outcome. */
export function wasJoined(write: ServerWrite): boolean {
  return joinedWrites.has(write);
}
