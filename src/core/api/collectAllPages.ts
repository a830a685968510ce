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
 * All rows of a paged list, in the server's order. `fetchPage` may carry a cancellation signal or another client.
 * Rows can move between two pages while the list is read; one that then lacks rows is read once more.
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

/** The rows of the first pages, for lists that one only chooses from, and how many there are on all. */
export async function collectFirstPages(
  path: ApiPath,
  listField: string,
  mostPages: number,
  fetchPage: (path: ApiPath) => Promise<unknown> = apiFetch,
): Promise<Pick<Reading, 'rows' | 'total'>> {
  return readPages(path, listField, fetchPage, mostPages);
}

/** All rows for planning, which may never work on a part of a list: one that lacks rows fails at once. */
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
  /** As the server has said last. */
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
    // An empty list may do without its number, no other one.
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

/** A row pushed onto the next page comes twice; a row without an id is only ever itself. */
function keyOf(row: unknown): unknown {
  return typeof row === 'object' && row !== null && 'id' in row ? row.id : {};
}
