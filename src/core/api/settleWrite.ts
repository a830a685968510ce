import { hashKey, type QueryClient } from '@tanstack/react-query';
import { ApiError } from './ApiError.ts';
import type { Search } from './findWritten.ts';
import { isAnswerLost } from './isAnswerLost.ts';
import { readUserId } from './readUserId.ts';
import { REQUEST_TIMEOUT_MS } from './requestTimeout.ts';
import { type ServerWrite, sendWrite } from './serverWrite.ts';
import { tellUnsaved } from './tellUnsaved.ts';

type Send = (write: ServerWrite) => Promise<unknown>;

/** What is kept of a write whose answer got lost. The rest may be a secret. */
interface LostWrite {
  /** Left out where the write itself may come again. */
  readonly search: Search | undefined;
  readonly record: string;
  readonly version: unknown;
  readonly requestId: unknown;
  readonly lostAt: number;
}

// Later the same input means another record.
const SEARCH_FOR_MS = 10 * 60_000;
const lostWrites = new WeakMap<QueryClient, Map<string, LostWrite>>();

/**
 * Sends a write and ends with the truth: after a lost answer it asks what became of it, and gives what the server holds.
 * It fails with status 0 while nobody knows, and with 503 once the server holds nothing of it. The same write sent again
 * finds the one before; another one to the same record goes on from its version.
 */
export async function settleWrite(
  cache: QueryClient,
  write: ServerWrite,
  sendIt: Send = sendWrite,
): Promise<unknown> {
  const send: Send = (sent) =>
    sendIt(sent).catch((error) => {
      throw tellUnsaved(error);
    });
  const writerId = readUserId(cache);
  const lost = listLostWrites(cache);
  const id = identify(writerId, write);
  const earlier = lost.get(id);
  const made = await earlier?.search?.();
  if (made !== undefined) {
    lost.delete(id);
    return made;
  }
  const next = earlier ? repeatAs(write, earlier) : await followOwnChange(lost, write);
  const search = earlier?.search ?? (await prepareSearch(cache, next));
  // Whoever has signed in meanwhile didn't write this.
  if (readUserId(cache) !== writerId) throw new ApiError(401, 'UNAUTHORIZED');
  let stillLost: LostWrite | undefined;
  const sentAt = Date.now();
  try {
    return await send(next);
  } catch (error) {
    const hasNoAnswer = isAnswerLost(error);
    // The one before may have arrived late, and stand in the way of this one.
    if (!hasNoAnswer && !earlier) throw error;
    // Nobody waits twice for work that takes minutes.
    const isLongSilence = write.patienceMs > REQUEST_TIMEOUT_MS && Date.now() - sentAt >= write.patienceMs;
    const ask = isLongSilence && !search ? Promise.reject(error) : findOutcome(next, search, error, send);
    return await ask.catch((outcome) => {
      if (isAnswerLost(outcome)) stillLost = remember(next, search);
      throw outcome;
    });
  } finally {
    if (stillLost) lost.set(id, stillLost);
    else lost.delete(id);
  }
}

/** Asks again what became of a write that has failed. Gives nothing as long as the server holds nothing of it. */
export async function findLostWrite(cache: QueryClient, write: ServerWrite): Promise<unknown> {
  const lost = listLostWrites(cache);
  const id = identify(readUserId(cache), write);
  const found = await lost.get(id)?.search?.();
  if (found !== undefined) lost.delete(id);
  return found;
}

function listLostWrites(cache: QueryClient): Map<string, LostWrite> {
  const lost = lostWrites.get(cache) ?? new Map<string, LostWrite>();
  lostWrites.set(cache, lost);
  for (const [id, { lostAt }] of lost) if (Date.now() - lostAt >= SEARCH_FOR_MS) lost.delete(id);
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

function remember({ path, body }: ServerWrite, search: Search | undefined): LostWrite {
  const { version, requestId } = body;
  return { search, record: nameRecord(path), version, requestId, lostAt: Date.now() };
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
async function followOwnChange(lost: Map<string, LostWrite>, write: ServerWrite): Promise<ServerWrite> {
  const { version } = write.body;
  if (typeof version !== 'number') return write;
  const record = nameRecord(write.path);
  for (const [id, last] of lost) {
    if (last.record !== record || last.version !== version) continue;
    const found = await last.search?.();
    if (found === undefined) continue;
    lost.delete(id);
    return { ...write, body: { ...write.body, version: versionAfter(write, version, found) } };
  }
  return write;
}

/** Only the save of a whole plan takes its version more than one step further, and tells how far. */
function versionAfter({ path }: ServerWrite, version: number, found: unknown): unknown {
  const isWholePlan = /\/planning-workspace\/[^/]+\/[^/]+\/save$/.test(path);
  return isWholePlan ? Object(found).version : version + 1;
}

/** The record whose version a write carries: all that is written below a splice plan raises the plan's. */
function nameRecord(path: string): string {
  return /^.*\/(?:pop-)?splice-plans\/[^/]+/.exec(path)?.[0] ?? path;
}

async function prepareSearch(cache: QueryClient, write: ServerWrite): Promise<Search | undefined> {
  const { outcome } = write;
  if (typeof outcome !== 'function') return undefined;
  const search = await outcome(cache, write);
  return search && (() => search().catch(tellNobodyKnows));
}

function tellNobodyKnows(error: unknown): never {
  throw isAnswerLost(error) ? new ApiError(0, 'NETWORK_ERROR', undefined, false) : error;
}

async function findOutcome(
  write: ServerWrite,
  search: Search | undefined,
  error: unknown,
  send: Send,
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
  throw search && isAnswerLost(error) ? new ApiError(503, 'NOT_STORED', undefined, false) : error;
}

/** What the removal before has taken away isn't there any more. */
function isRemoved({ method }: ServerWrite, error: unknown): boolean {
  return method === 'DELETE' && error instanceof ApiError && error.hasOwnCode && error.status === 404;
}
