import { z } from 'zod';
import { lazySchema } from '../contracts/lazySchema.ts';
import { readAnswer } from '../contracts/readAnswer.ts';
import { ApiError } from './ApiError.ts';
import { type ApiPath, withQuery } from './apiPath.ts';
import { apiFetch } from './serverClient.ts';

const MOST_PAGES = 400;

const AnyPage = lazySchema(() => z.record(z.string(), z.unknown()));
const Total = lazySchema(() => z.int().min(0));

/**
 * Fetches all rows of a paged list, in the server's order. Rows can move between pages in the meantime, so an
 * incomplete list is read a second time. `fetchPage` can add a cancellation signal or use another client.
 */
export async function collectAllPages(
  path: ApiPath,
  listField = 'items',
  fetchPage: (path: ApiPath) => Promise<unknown> = apiFetch,
): Promise<unknown[]> {
  let reading = await readPages(path, listField, fetchPage);
  if (reading.end === 'empty page') reading = await readPages(path, listField, fetchPage);
  if (reading.end !== 'complete') throw new ApiError(409, 'IMPORT_PROJECT_LIMIT');
  return reading.rows;
}

/** Fetches at most `mostPages` pages of a list, and the total number of its rows. */
export async function collectFirstPages(
  path: ApiPath,
  listField: string,
  mostPages: number,
  fetchPage: (path: ApiPath) => Promise<unknown> = apiFetch,
): Promise<Pick<Reading, 'rows' | 'total'>> {
  return readPages(path, listField, fetchPage, mostPages);
}

/**
 * Like `collectAllPages`, but throws immediately if rows are missing, instead of reading the list a second time.
 */
export async function fetchAllPages(
  path: ApiPath,
  fetchPage: (path: ApiPath) => Promise<unknown> = apiFetch,
): Promise<unknown[]> {
  const reading = await readPages(path, 'items', fetchPage);
  if (reading.end !== 'complete') throw new Error('INCOMPLETE_DATA');
  return reading.rows;
}

interface Reading {
  readonly rows: unknown[];
  /** As last reported by the server. */
  readonly total: number;
  readonly end: 'complete' | 'empty page' | 'too many pages';
}

async function readPages(
  path: ApiPath,
  listField: string,
  fetchPage: (path: ApiPath) => Promise<unknown>,
  mostPages = MOST_PAGES,
): Promise<Reading> {
  const rowsByKey = new Map<unknown, unknown>();
  let total = 0;
  for (let page = 1; page <= mostPages; page += 1) {
    const answer = readAnswer(AnyPage, await fetchPage(withQuery(path, { page })));
    const rows = readAnswer(z.array(z.unknown()), answer[listField]);
    // Only an empty list may come without a total.
    total = readAnswer(Total, answer.total ?? (rows.length === 0 ? 0 : undefined));
    for (const row of rows) {
      const key = keyOf(row);
      if (!rowsByKey.has(key)) rowsByKey.set(key, row);
    }
    if (rowsByKey.size >= total) return { rows: [...rowsByKey.values()], total, end: 'complete' };
    if (rows.length === 0) return { rows: [...rowsByKey.values()], total, end: 'empty page' };
  }
  return { rows: [...rowsByKey.values()], total, end: 'too many pages' };
}

/**
 * Rows are compared by id, since a row that moves to the next page is sent twice. Rows without an id are all
 * different.
 */
function keyOf(row: unknown): unknown {
  return typeof row === 'object' && row !== null && 'id' in row ? row.id : {};
}
