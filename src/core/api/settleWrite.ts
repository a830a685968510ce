/*
 * What happens to a write whose answer is lost, step by step:
 * 1. A screen creates the write with `serverWrite`. `useServerWrite` (src/editing/writing/) calls `settleWrite`.
 * 2. `settleWrite` prepares the search that the write names as its outcome (findWritten.ts), and sends the write.
 * 3. Without an answer, `findOutcome` runs that search. A write that is 'repeatable' is sent again instead.
 * 4. If the outcome stays open, the screen shows an error. `useServerWrite` then starts `followLostWrite`, which
 *    repeats step 3 in the background.
 * 5. If the user sends a creation again, or another one in its place, the server may end up storing both.
 *    `watchForLate` adds such records to `lateRecords`, and `LateRecords` shows them as a note on every screen.
 * If the screen was closed before step 4, `reportFailedWrite` searches instead, and adds the failure to the notes. Lists
 * continue step 4 even after they were closed. `reportFailureInList` adds their failures to the notes.
 */

import { hashKey, type QueryClient } from '@tanstack/react-query';
import { wait } from '../platform/wait.ts';
import { ApiError } from './ApiError.ts';
import type { Search } from './findWritten.ts';
import { isAnswerLost } from './isAnswerLost.ts';
import { lateRecords } from './lateRecords.ts';
import { readUserId } from './readUserId.ts';
import { LONG_REQUEST_TIMEOUT_MS, REQUEST_TIMEOUT_MS } from './requestTimeout.ts';
import { noteTaken, sendWithVersionRetry } from './sendWithVersionRetry.ts';
import type { ServerWrite } from './serverWrite.ts';
import { toNotSavedError } from './toNotSavedError.ts';
import { watchForLate } from './watchForLate.ts';

export type Post = (write: ServerWrite) => Promise<unknown>;

/**
 * Sends a write in a custom way, for example with another body. `post` throws as soon as another user has signed
 * in.
 */
export type Send = (write: ServerWrite, post: Post) => Promise<unknown>;

/**
 * What is remembered of a write whose outcome is unknown. Leaves out the rest of its body, which may contain a
 * secret.
 */
interface LostWrite {
  readonly writerId: string | undefined;
  /** Undefined if the write is repeatable, or if no search could be prepared. */
  readonly search: Search | undefined;
  readonly versionOf: ServerWrite['versionOf'];
  readonly readVersion: ServerWrite['readVersion'];
  readonly version: unknown;
  readonly requestId: unknown;
  readonly idempotencyKey: unknown;
  readonly lostAt: number;
  /** Whether the write may still be in flight, or the server still working on it. */
  readonly isSilent: boolean;
  readonly wasSentAgain: boolean;
}

// After this time, the same input counts as a new record, unless a request id identifies the write.
const SEARCH_FOR_MS = 10 * 60_000;
/** After this time, a small request has probably arrived. The server finishes it even if the connection breaks. */
const ARRIVED_AFTER_MS = 1_000;
/**
 * The delays before the searches after a screen was left. The first search must precede the user's next change of
 * the same record; the others allow for a short loss of connection.
 */
const PAUSES_AFTER_LEAVING_MS = [0, 3_000, 10_000];
const lostWrites = new WeakMap<QueryClient, Map<string, LostWrite>>();

/**
 * Sends a write and returns its answer. If the answer was lost, finds out what became of the write, and returns
 * what the server has stored. Throws status 0 if that is unknown, 504 if the write may still arrive, and 503 if
 * nothing was stored.
 */
export async function settleWrite(
  cache: QueryClient,
  write: ServerWrite,
  sendIt: Send = (sent, post) => post(sent),
): Promise<unknown> {
  const writerId = readUserId(cache);
  function checkWriter() {
    if (readUserId(cache) !== writerId) throw new WriterGone();
  }
  async function asWriter<Answer>(step: () => Promise<Answer>): Promise<Answer> {
    checkWriter();
    const answer = await step();
    // An answer for one user must not reach the screens of the next.
    checkWriter();
    return answer;
  }
  function rethrowNotSaved(error: unknown): never {
    throw toNotSavedError(error);
  }
  const post: Post = (sent) => asWriter(() => sendWithVersionRetry(cache, sent));
  const send: Post = (sent) => asWriter(() => sendIt(sent, post)).catch(rethrowNotSaved);

  const lost = listLostWrites(cache);
  const id = identify(writerId, write);
  const earlier = lost.get(id);
  const made = earlier?.search && (await asWriter(earlier.search));
  if (made !== undefined) {
    close(cache, write);
    return made;
  }
  const next = earlier ? repeatAs(write, earlier) : await followOwnChange(lost, writerId, write);
  const search = earlier?.search ?? (await prepareSearch(cache, next));
  // Not part of `send`: if this fails without an answer, the write itself can't have arrived.
  await asWriter(async () => write.checkBefore?.(cache)).catch(rethrowNotSaved);
  let isSilent = earlier?.isSilent ?? false;

  async function sendAndAsk(): Promise<unknown> {
    const sentAt = Date.now();
    try {
      return await send(next);
    } catch (error) {
      // If this isn't the first attempt, an earlier one may have arrived late and caused this refusal.
      if (!isAnswerLost(error) && !earlier) throw error;
      const waitedMs = Date.now() - sentAt;
      const wasWaitedFor = isGatewaysSilence(error) || waitedMs >= write.timeoutMs;
      isSilent ||= wasWaitedFor || (search !== undefined && isWorkedOn(write, waitedMs));
      // Without a search, the write would be sent again, and the user would wait for minutes a second time.
      if (wasWaitedFor && takesLong(write) && !search) throw error;
      const found = await findOutcome(next, search && (() => asWriter(search)), error, send, isSilent);
      noteTaken(cache, next);
      return found;
    }
  }

  try {
    const answer = await sendAndAsk();
    close(cache, write, earlier && { ...earlier, wasSentAgain: true });
    return answer;
  } catch (failure) {
    // Remembered, since its author may send the write again, even after another user was signed in.
    if (isAnswerLost(failure) || isServersFault(failure) || failure instanceof WriterGone) {
      const { versionOf, readVersion, body } = next;
      const { version, requestId, idempotencyKey } = body;
      const kept = { writerId, search, versionOf, readVersion, version, requestId, idempotencyKey };
      const lostAt = earlier?.lostAt ?? Date.now();
      lost.set(id, { ...kept, lostAt, isSilent, wasSentAgain: earlier !== undefined });
    } else lost.delete(id);
    throw failure;
  }
}

/**
 * Searches again for a write whose answer was lost, or sends it again if it is repeatable. Returns undefined as
 * long as the server has nothing of it. Call `forgetFound` when the screen takes over what was found. If the user has
 * sent the write again in the meantime, that attempt must find it, too.
 */
export async function findLostWrite(cache: QueryClient, write: ServerWrite, sendIt?: Send): Promise<unknown> {
  const last = findLost(cache, write);
  if (last && write.outcome === 'repeatable') {
    return last.isSilent && takesLong(write) ? undefined : settleWrite(cache, write, sendIt);
  }
  return last?.search?.();
}

export function forgetFound(cache: QueryClient, write: ServerWrite): void {
  close(cache, write);
}

/**
 * Returns what the server has stored of a lost write whose screen is closed. Returns undefined if that is nothing,
 * or can't be found out. A repeatable write isn't sent again, since the user may have made other changes since.
 */
export async function findAfterLeaving(cache: QueryClient, write: ServerWrite): Promise<unknown> {
  const writerId = readUserId(cache);
  const search = findLost(cache, write)?.search;
  if (!search) return undefined;
  for (const pause of PAUSES_AFTER_LEAVING_MS) {
    await wait(pause);
    try {
      const found = readUserId(cache) === writerId ? await search() : undefined;
      if (readUserId(cache) !== writerId) return undefined;
      if (found === undefined) continue;
      close(cache, write);
      return found;
    } catch {
      // The server is still unreachable, or refuses the search.
    }
  }
  return undefined;
}

/**
 * Returns the error to show if the server has nothing of a write. Undefined if the write is repeatable, or was sent
 * without a search: then it may be stored.
 */
export function explainMissing(cache: QueryClient, write: ServerWrite, isGivenUp: boolean) {
  const last = findLost(cache, write);
  if (write.outcome === 'repeatable' || (last && !last.search)) return undefined;
  return toMissingError(!isGivenUp && last?.isSilent === true);
}

/** Watches for a lost creation that is stored late, although the user has sent `next` in its place. */
export function watchReplaced(cache: QueryClient, write: ServerWrite, next: ServerWrite): void {
  void watchForLate(cache, write, findLost(cache, write)?.search, next);
}

/** Forgets a lost write, since its outcome is known. If it was sent more than once, watches for duplicates. */
function close(cache: QueryClient, write: ServerWrite, last = findLost(cache, write)): void {
  const id = identify(readUserId(cache), write);
  listLostWrites(cache).delete(id);
  // Failures of other writes to the same path stay, since they may be about other records.
  if (!write.changesNothing) lateRecords.removeFailures(({ failed }) => failed === id);
  if (last?.wasSentAgain) void watchForLate(cache, write, last.search);
}

function findLost(cache: QueryClient, write: ServerWrite): LostWrite | undefined {
  return listLostWrites(cache).get(identify(readUserId(cache), write));
}

function takesLong({ timeoutMs }: ServerWrite): boolean {
  return timeoutMs > REQUEST_TIMEOUT_MS;
}

/** Whether the server may have begun with work that takes long. An upload needs more time to arrive. */
function isWorkedOn(write: ServerWrite, waitedMs: number): boolean {
  return takesLong(write) && waitedMs >= write.timeoutMs - LONG_REQUEST_TIMEOUT_MS + ARRIVED_AFTER_MS;
}

/** Whether the server failed, which may have happened after it had stored the write. */
function isServersFault(error: unknown): boolean {
  return error instanceof ApiError && error.status >= 500;
}

function isGatewaysSilence(error: unknown): boolean {
  return error instanceof ApiError && error.status === 504;
}

function toMissingError(isSilent: boolean): ApiError {
  return isSilent
    ? new ApiError(504, 'NOT_CONFIRMED', undefined, false)
    : new ApiError(503, 'NOT_STORED', undefined, false);
}

/** Thrown if another user has signed in since the write was created. */
export class WriterGone extends ApiError {
  constructor() {
    super(401, 'UNAUTHORIZED');
  }
}

function listLostWrites(cache: QueryClient): Map<string, LostWrite> {
  const lost = lostWrites.get(cache) ?? new Map<string, LostWrite>();
  lostWrites.set(cache, lost);
  for (const [id, { lostAt, requestId }] of lost) {
    if (requestId === undefined && Date.now() - lostAt >= SEARCH_FOR_MS) lost.delete(id);
  }
  return lost;
}

/** Identifies a write by its author and content: the next user of this page may send the same content. */
export function identify(writerId: string | undefined, { method, path, body }: ServerWrite): string {
  const { version, requestId, idempotencyKey, ...content } = body;
  const told = Object.entries(content).map(([name, value]) => [
    name,
    /password|secret|credentials|^code$/i.test(name) ? markOf(value) : value,
  ]);
  return hashKey([writerId, method, path, told]);
}

const salt = Math.floor(Math.random() * 65_521);

/**
 * A short hash that tells two secrets apart and reveals next to nothing of them. Another secret means another
 * write.
 */
function markOf(secret: unknown): number {
  return [...JSON.stringify(secret ?? '')].reduce(
    (mark, letter) => (mark * 257 + salt + (letter.codePointAt(0) ?? 0)) % 65_521,
    salt,
  );
}

/**
 * Reuses the request id or idempotency key of the earlier attempt, by which the server recognizes the write, and its
 * version if that is higher.
 */
function repeatAs(write: ServerWrite, { version, requestId, idempotencyKey }: LostWrite): ServerWrite {
  const body = { ...write.body };
  if (requestId !== undefined) body.requestId = requestId;
  if (idempotencyKey !== undefined) body.idempotencyKey = idempotencyKey;
  if (typeof body.version === 'number' && Number(version) > body.version) body.version = version;
  return { ...write, body };
}

/**
 * If the answer to the user's last change of this record was lost but the change was stored, the next change
 * continues from the resulting version, and doesn't conflict with the user's own. Changes by colleagues still
 * conflict.
 */
async function followOwnChange(
  lost: Map<string, LostWrite>,
  writerId: string | undefined,
  write: ServerWrite,
): Promise<ServerWrite> {
  const { version } = write.body;
  if (typeof version !== 'number') return write;
  for (const [id, last] of lost) {
    if (last.writerId !== writerId || last.versionOf !== write.versionOf || last.version !== version)
      continue;
    const found = await last.search?.();
    if (found === undefined) continue;
    // `followLostWrite` still needs the search to report the lost change as stored. Its ids mustn't be sent again.
    lost.set(id, { ...last, requestId: undefined, idempotencyKey: undefined });
    return { ...write, body: { ...write.body, version: last.readVersion?.(found) ?? version + 1 } };
  }
  return write;
}

async function prepareSearch(cache: QueryClient, write: ServerWrite): Promise<Search | undefined> {
  const { outcome } = write;
  if (typeof outcome !== 'function') return undefined;
  const search = await outcome(cache, write);
  return search && Object.assign(() => search().catch(rethrowUnconfirmed), { findAll: search.findAll });
}

function rethrowUnconfirmed(error: unknown): never {
  throw isAnswerLost(error) ? new ApiError(0, 'NETWORK_ERROR', undefined, false) : error;
}

async function findOutcome(
  write: ServerWrite,
  search: Search | undefined,
  error: unknown,
  send: Post,
  isSilent: boolean,
): Promise<unknown> {
  if (write.outcome === 'repeatable') {
    if (isRemoved(write, error)) return {};
    if (!isAnswerLost(error)) throw error;
    return send(write).catch((next) => {
      if (isRemoved(write, next)) return {};
      return rethrowUnconfirmed(next);
    });
  }
  const found = await search?.();
  if (found !== undefined) return found;
  throw search && isAnswerLost(error) ? toMissingError(isSilent) : error;
}

/** Whether a removal failed only because an earlier attempt had already removed the record. */
function isRemoved({ method }: ServerWrite, error: unknown): boolean {
  return method === 'DELETE' && error instanceof ApiError && error.hasOwnCode && error.status === 404;
}
