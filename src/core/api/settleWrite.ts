import { hashKey, type QueryClient } from '@tanstack/react-query';
import { ApiError } from './ApiError.ts';
import type { Search } from './findWritten.ts';
import { isAnswerLost } from './isAnswerLost.ts';
import { readUserId } from './readUserId.ts';
import { REQUEST_TIMEOUT_MS } from './requestTimeout.ts';
import { sendWithVersionRetry } from './sendWithVersionRetry.ts';
import type { ServerWrite } from './serverWrite.ts';
import { toNotSavedError } from './toNotSavedError.ts';
import { watchForLate } from './watchForLate.ts';

export type Post = (write: ServerWrite) => Promise<unknown>;

/** Sends a write in its own way: with `post`, which sends nothing once somebody else is signed in. */
export type Send = (write: ServerWrite, post: Post) => Promise<unknown>;

/** What is kept of a write whose answer got lost. The rest may be a secret. */
interface LostWrite {
  readonly writerId: string | undefined;
  /** Left out where the write itself may come again. */
  readonly search: Search | undefined;
  readonly versionOf: ServerWrite['versionOf'];
  readonly readVersion: ServerWrite['readVersion'];
  readonly version: unknown;
  readonly requestId: unknown;
  readonly lostAt: number;
  /** It may still be on its way, or the server at it. */
  readonly isSilent: boolean;
  readonly wasSentAgain: boolean;
}

// Later the same input means another record, unless the server tells them apart by an id.
const SEARCH_FOR_MS = 10 * 60_000;
const lostWrites = new WeakMap<QueryClient, Map<string, LostWrite>>();

/**
 * Sends a write and ends with the truth: after a lost answer it asks what became of it, and gives what the server holds.
 * It fails with status 0 while nobody knows, with 504 while it may still arrive, and with 503 once the server holds nothing
 * of it. The same write sent again finds the one before; another one to the same record goes on from its version. Whoever
 * signs in meanwhile didn't write it: from then on nothing of it is sent, nor looked for.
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
    // What comes for one user is nothing for the screens of the next.
    checkWriter();
    return answer;
  }
  const post: Post = (sent) => asWriter(() => sendWithVersionRetry(cache, sent));
  const send: Post = (sent) =>
    asWriter(() => sendIt(sent, post)).catch((error) => {
      throw toNotSavedError(error);
    });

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
  let isSilent = earlier?.isSilent ?? false;

  async function sendAndAsk(): Promise<unknown> {
    const sentAt = Date.now();
    try {
      return await send(next);
    } catch (error) {
      // The one before may have arrived late, and stand in the way of this one.
      if (!isAnswerLost(error) && !earlier) throw error;
      const wasWaitedFor = isGatewaysSilence(error) || Date.now() - sentAt >= write.timeoutMs;
      isSilent ||= wasWaitedFor;
      // Nobody waits twice for work that takes minutes.
      if (wasWaitedFor && takesLong(write) && !search) throw error;
      return findOutcome(next, search && (() => asWriter(search)), error, send, isSilent);
    }
  }

  try {
    const answer = await sendAndAsk();
    close(cache, write, earlier && { ...earlier, wasSentAgain: true });
    return answer;
  } catch (failure) {
    // Whoever wrote it may come back, and send it again.
    if (isAnswerLost(failure) || isServersFault(failure) || failure instanceof WriterGone) {
      const { versionOf, readVersion, body } = next;
      const { version, requestId } = body;
      const kept = { writerId, search, versionOf, readVersion, version, requestId };
      const lostAt = earlier?.lostAt ?? Date.now();
      lost.set(id, { ...kept, lostAt, isSilent, wasSentAgain: earlier !== undefined });
    } else lost.delete(id);
    throw failure;
  }
}

/**
 * Asks again what became of a write that has failed, or sends it again where it may come twice. Gives nothing as long as
 * the server holds nothing of it.
 */
export async function findLostWrite(cache: QueryClient, write: ServerWrite, sendIt?: Send): Promise<unknown> {
  const last = findLost(cache, write);
  if (last && write.outcome === 'repeatable') {
    return last.isSilent && takesLong(write) ? undefined : settleWrite(cache, write, sendIt);
  }
  const found = await last?.search?.();
  if (found !== undefined) close(cache, write);
  return found;
}

/** What to tell of a write that the server holds nothing of, unless it may simply be sent again. */
export function explainMissing(cache: QueryClient, write: ServerWrite, isGivenUp: boolean) {
  if (write.outcome === 'repeatable') return undefined;
  return tellMissing(!isGivenUp && findLost(cache, write)?.isSilent === true);
}

/** A creation can still arrive beside the next one, which was sent in its place. */
export function watchReplaced(cache: QueryClient, write: ServerWrite, next: ServerWrite): void {
  void watchForLate(cache, write, findLost(cache, write)?.search, next);
}

/** It is known what became of the write. Sent more than once, it can still arrive a second time. */
function close(cache: QueryClient, write: ServerWrite, last = findLost(cache, write)): void {
  listLostWrites(cache).delete(identify(readUserId(cache), write));
  if (last?.wasSentAgain) void watchForLate(cache, write, last.search);
}

function findLost(cache: QueryClient, write: ServerWrite): LostWrite | undefined {
  return listLostWrites(cache).get(identify(readUserId(cache), write));
}

function takesLong({ timeoutMs }: ServerWrite): boolean {
  return timeoutMs > REQUEST_TIMEOUT_MS;
}

/** It may have failed after the work was done. */
function isServersFault(error: unknown): boolean {
  return error instanceof ApiError && error.status >= 500;
}

function isGatewaysSilence(error: unknown): boolean {
  return error instanceof ApiError && error.status === 504;
}

function tellMissing(isSilent: boolean): ApiError {
  return isSilent
    ? new ApiError(504, 'NOT_CONFIRMED', undefined, false)
    : new ApiError(503, 'NOT_STORED', undefined, false);
}

class WriterGone extends ApiError {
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

/** By writer and content. The next user of this page may write the same: that is a change of his own. */
function identify(writerId: string | undefined, { method, path, body }: ServerWrite): string {
  const { version, requestId, ...content } = body;
  const told = Object.entries(content).map(([name, value]) => [
    name,
    /password|secret|credentials|^code$/i.test(name) ? markOf(value) : value,
  ]);
  return hashKey([writerId, method, path, told]);
}

const salt = Math.floor(Math.random() * 65_521);

/** Tells two secrets apart, and next to nothing of either: another one is another write. */
function markOf(secret: unknown): number {
  return [...JSON.stringify(secret ?? '')].reduce(
    (mark, letter) => (mark * 257 + salt + (letter.codePointAt(0) ?? 0)) % 65_521,
    salt,
  );
}

/** The server knows it again by its id, if it has one. */
function repeatAs(write: ServerWrite, { version, requestId }: LostWrite): ServerWrite {
  const body = { ...write.body };
  if (requestId !== undefined) body.requestId = requestId;
  if (typeof body.version === 'number' && Number(version) > body.version) body.version = version;
  return { ...write, body };
}

/**
 * Where one's own last change of the same record lost its answer, the next one waits until that is known, and carries the
 * version that it has led to. A colleague's change still stands in its way.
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
    lost.delete(id);
    return { ...write, body: { ...write.body, version: last.readVersion?.(found) ?? version + 1 } };
  }
  return write;
}

async function prepareSearch(cache: QueryClient, write: ServerWrite): Promise<Search | undefined> {
  const { outcome } = write;
  if (typeof outcome !== 'function') return undefined;
  const search = await outcome(cache, write);
  return search && Object.assign(() => search().catch(tellNobodyKnows), { findAll: search.findAll });
}

function tellNobodyKnows(error: unknown): never {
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
      return tellNobodyKnows(next);
    });
  }
  const found = await search?.();
  if (found !== undefined) return found;
  throw search && isAnswerLost(error) ? tellMissing(isSilent) : error;
}

/** What the removal before has taken away isn't there any more. */
function isRemoved({ method }: ServerWrite, error: unknown): boolean {
  return method === 'DELETE' && error instanceof ApiError && error.hasOwnCode && error.status === 404;
}
