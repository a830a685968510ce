import type { FetchQueryOptions, QueryClient } from '@tanstack/react-query';
import { toPlainText } from '../contracts/toPlainText.ts';
import { isAnswerLost } from './isAnswerLost.ts';
import type { ServerWrite } from './serverWrite.ts';

/** Gives what the server holds of a write whose answer got lost, if it holds anything. */
export type Search = () => Promise<unknown>;

/** Runs before the write is sent, to tell later what was there already. */
export type PrepareSearch = (
  cache: QueryClient,
  write: Pick<ServerWrite, 'body'>,
) => Promise<Search | undefined>;

const atOnce = { networkMode: 'always', retry: false } as const;

/**
 * For a change: the record holds what was sent. `find` picks the part of it that the write is about, or decides for itself
 * where equal fields aren't enough.
 */
export function searchChange<Data>(
  record: FetchQueryOptions<Data, Error, Data>,
  find: (record: Data) => object | boolean | null | undefined = (whole) => whole as object,
): PrepareSearch {
  return async (cache, { body }) =>
    async () => {
      const found = find(await cache.fetchQuery({ ...record, ...atOnce, staleTime: 0 }));
      if (typeof found === 'boolean') return found ? {} : undefined;
      return found && holds(found, body) ? found : undefined;
    };
}

/** The same where what is read isn't what the write answers: `toAnswer` gives what stands in for that, if it is stored. */
export function searchAnswer<Data>(
  record: FetchQueryOptions<Data, Error, Data>,
  toAnswer: (record: Data) => unknown,
): PrepareSearch {
  return async (cache) => async () =>
    toAnswer(await cache.fetchQuery({ ...record, ...atOnce, staleTime: 0 }));
}

/**
 * For a creation: the list that the record went into. `find` picks one's own that wasn't there before and holds what was
 * typed.
 */
export function searchIn<List>(
  list: FetchQueryOptions<List, Error, List>,
  find: (now: List, before: List) => unknown,
): PrepareSearch {
  return async (cache) => {
    const before = await cache
      .fetchQuery({ ...list, ...atOnce, staleTime: Number.POSITIVE_INFINITY })
      .catch((error) => {
        // Without a line it isn't even sent: afterwards nobody could tell whether it is there twice.
        if (isAnswerLost(error)) throw error;
        return undefined;
      });
    return before && (async () => find(await cache.fetchQuery({ ...list, ...atOnce, staleTime: 0 }), before));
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

/** Whether the fields that the record and the write share are equal; there must be one. */
export function holds(record: object, { version, ...sent }: ServerWrite['body']): boolean {
  const stored = new Map(Object.entries(record));
  const shared = Object.entries(sent).filter(([name, value]) => value !== undefined && stored.has(name));
  return shared.length > 0 && shared.every(([name, value]) => tidy(stored.get(name)) === tidy(value));
}

/** The server trims texts and keeps names plain, and an empty one may come back as none. */
function tidy(value: unknown): string {
  return JSON.stringify(value ?? '', (_name, part) =>
    typeof part === 'string' ? toPlainText(part).trim() : part,
  );
}
