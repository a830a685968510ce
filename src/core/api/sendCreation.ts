import { type FetchQueryOptions, hashKey, type QueryClient } from '@tanstack/react-query';
import { ApiError } from './ApiError.ts';
import { readUserId } from './readUserId.ts';
import type { ServerWrite } from './serverWrite.ts';

/** Gives the record that a creation has made whose answer got lost, if the server has it. */
type Search = () => Promise<unknown>;

/** Remembers what is there before a creation is sent, to tell its record from older ones. */
export type PrepareSearch = (cache: QueryClient) => Promise<Search | undefined>;

interface LostCreation {
  readonly search: Search;
  readonly lostAt: number;
}

// Later the same input means another record.
const SEARCH_FOR_MS = 10 * 60_000;
const lostCreations = new WeakMap<QueryClient, Map<string, LostCreation>>();

/**
 * Lets a lost record be searched in the list that it went into: `find` picks one's own that wasn't there before and holds
 * what was typed.
 */
export function searchIn<List>(
  list: FetchQueryOptions<List, Error, List>,
  find: (now: List, before: List) => unknown,
): PrepareSearch {
  const options = { ...list, networkMode: 'always', retry: false } as const;
  return async (cache) => {
    const before = await cache
      .fetchQuery({ ...options, staleTime: Number.POSITIVE_INFINITY })
      .catch(() => undefined);
    return before && (async () => find(await cache.fetchQuery({ ...options, staleTime: 0 }), before));
  };
}

/** The same for one page of a list: `isWritten` tells the row that holds what was typed. */
export function searchRowIn<Page extends RowPage>(
  list: FetchQueryOptions<Page, Error, Page>,
  isWritten: (row: Page['items'][number]) => boolean,
): PrepareSearch {
  return searchIn(list, (now, before) => findNew(now.items, before.items, isWritten));
}

/** The same for a list that is read whole. */
export function searchAllIn<Row extends { id: string }>(
  list: FetchQueryOptions<Row[], Error, Row[]>,
  isWritten: (row: Row) => boolean,
): PrepareSearch {
  return searchIn(list, (now, before) => findNew(now, before, isWritten));
}

interface RowPage {
  items: { id: string }[];
}

function findNew<Row extends { id: string }>(
  now: readonly Row[],
  before: readonly Row[],
  isWritten: (row: Row) => boolean,
): Row | undefined {
  const known = new Set(before.map(({ id }) => id));
  return now.find((row) => !known.has(row.id) && isWritten(row));
}

/** Sends a creation; one whose answer got lost is looked for first, so that no record is made twice. */
export async function sendCreation(
  cache: QueryClient,
  write: ServerWrite,
  prepareSearch: PrepareSearch,
  send: (write: ServerWrite) => Promise<unknown>,
): Promise<unknown> {
  const writerId = readUserId(cache);
  const lost = lostCreations.get(cache) ?? new Map<string, LostCreation>();
  lostCreations.set(cache, lost);
  // The next user of this page may type the same: that is a record of his own.
  const id = hashKey([writerId, write.path, write.body]);
  const earlier = lost.get(id);
  const isRepeat = earlier !== undefined && Date.now() - earlier.lostAt < SEARCH_FOR_MS;
  const made = isRepeat ? await earlier.search() : undefined;
  if (made !== undefined) {
    lost.delete(id);
    return made;
  }
  const search = isRepeat ? earlier.search : await prepareSearch(cache);
  // Whoever has signed in during the search didn't write this.
  if (readUserId(cache) !== writerId) throw new ApiError(401, 'UNAUTHORIZED');
  try {
    const answer = await send(write);
    lost.delete(id);
    return answer;
  } catch (error) {
    if (search && isAnswerLost(error)) lost.set(id, { search, lostAt: Date.now() });
    else lost.delete(id);
    throw error;
  }
}

/** Whether nobody knows what the server did: a gateway's word says nothing of that either. */
export function isAnswerLost(error: unknown): boolean {
  return error instanceof ApiError && !error.hasOwnCode && (error.status === 0 || error.status >= 500);
}
