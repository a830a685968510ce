import type { FetchQueryOptions, QueryClient } from '@tanstack/react-query';
import { toPlainText } from '../contracts/toPlainText.ts';
import { fetchAuthSession } from './fetchAuthSession.ts';
import { isAnswerLost } from './isAnswerLost.ts';
import type { ServerWrite } from './serverWrite.ts';

/** Gives what the server holds of a write whose answer got lost, if it holds anything. */
export interface Search {
  (): Promise<unknown>;
  /** For a creation: all new records that hold what was typed. Sent twice, there may be two of them. */
  readonly findAll?: (() => Promise<readonly { readonly id: string }[]>) | undefined;
}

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

/** For what adds something to a record or a list. `find` picks one's own that wasn't there before. */
export function searchIn<List>(
  list: FetchQueryOptions<List, Error, List>,
  find: (now: List, before: List) => unknown,
): PrepareSearch {
  return async (cache) => {
    const before = await readBefore(cache, list);
    return before && (async () => find(await readNow(cache, list), before));
  };
}

/**
 * For a creation: `rowsOf` gives the rows that the record went into, `isWritten` tells one that holds what was typed. By
 * its id it is new, unless `isNew` knows better.
 */
export function searchNew<List, Row extends { id: string }>(
  list: FetchQueryOptions<List, Error, List>,
  rowsOf: (list: List) => readonly Row[],
  isWritten: (row: Row) => boolean,
  isNew = (row: Row, before: readonly Row[]) => before.every(({ id }) => id !== row.id),
): PrepareSearch {
  return async (cache) => {
    const before = await readBefore(cache, list);
    if (!before) return undefined;
    const known = rowsOf(before);
    return takeFirst(async () =>
      rowsOf(await readNow(cache, list)).filter((row) => isWritten(row) && isNew(row, known)),
    );
  };
}

/** For a creation that carries an id of one's own: `isWritten` tells it by that, whatever was there before. */
export function searchByOwnId<Row extends { id: string }>(
  list: FetchQueryOptions<Row[], Error, Row[]>,
  isWritten: (row: Row) => boolean,
): PrepareSearch {
  return async (cache) => takeFirst(async () => (await readNow(cache, list)).filter(isWritten));
}

/** The same for one page of a list. */
export function searchRowIn<Page extends { items: { id: string }[] }>(
  list: FetchQueryOptions<Page, Error, Page>,
  isWritten: (row: Page['items'][number]) => boolean,
): PrepareSearch {
  return searchNew(list, ({ items }): Page['items'] => items, isWritten);
}

/** The same for a list that is read whole. */
export function searchAllIn<Row extends { id: string }>(
  list: FetchQueryOptions<Row[], Error, Row[]>,
  isWritten: (row: Row) => boolean,
): PrepareSearch {
  return searchNew(list, (rows) => rows, isWritten);
}

function takeFirst(findAll: NonNullable<Search['findAll']>): Search {
  return Object.assign(async () => (await findAll())[0], { findAll });
}

async function readBefore<List>(
  cache: QueryClient,
  list: FetchQueryOptions<List, Error, List>,
): Promise<List | undefined> {
  try {
    return await cache.fetchQuery({ ...list, ...atOnce, staleTime: Number.POSITIVE_INFINITY });
  } catch (error) {
    // Without a line it isn't even sent: afterwards nobody could tell whether it is there twice.
    if (isAnswerLost(error) && !(await isServerThere())) throw error;
    return undefined;
  }
}

/** One list that can't be read says nothing of the line. */
async function isServerThere(): Promise<boolean> {
  try {
    await fetchAuthSession();
    return true;
  } catch (error) {
    return !isAnswerLost(error);
  }
}

function readNow<List>(cache: QueryClient, list: FetchQueryOptions<List, Error, List>): Promise<List> {
  return cache.fetchQuery({ ...list, ...atOnce, staleTime: 0 });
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
