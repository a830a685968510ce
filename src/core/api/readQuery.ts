import { queryOptions } from '@tanstack/react-query';
import { z } from 'zod';
import { lazySchema } from '../contracts/lazySchema.ts';
import { readAnswer } from '../contracts/readAnswer.ts';
import { ApiError } from './ApiError.ts';
import type { ApiPath } from './apiPath.ts';
import { collectAllPages, fetchAllPages } from './collectAllPages.ts';
import { isTransientError } from './isTransientError.ts';
import type { QueryKey } from './queryKeys.ts';
import { readAnswerForQuery } from './readAnswerForQuery.ts';
import { apiFetch } from './serverClient.ts';

interface Question {
  /** See `timeoutMs` of `ApiRequest`. */
  readonly timeoutMs?: number;
}

interface ListQuestion extends Question {
  /** Lists in the answer whose malformed rows are skipped; `items` by default. */
  readonly lists?: readonly string[];
}

/** Options for `useQuery` and similar functions: fetches `path`, can be cancelled, and validates the answer. */
export function readQuery<Contract extends z.ZodType>(
  queryKey: QueryKey,
  path: ApiPath,
  contract: Contract,
  { timeoutMs, lists }: ListQuestion = {},
) {
  return queryOptions({
    queryKey,
    queryFn: async (query): Promise<z.output<Contract>> =>
      readAnswerForQuery(query, contract, await apiFetch(path, { signal: query.signal, timeoutMs }), lists),
  });
}

/** Fetches all rows of a paged list. `listField` is the name of the list in the answer. */
export function readAllQuery<Row extends z.ZodType>(
  queryKey: QueryKey,
  path: ApiPath,
  row: Row,
  { listField = 'items', timeoutMs }: Question & { readonly listField?: string } = {},
) {
  return queryOptions({
    queryKey,
    queryFn: async (query): Promise<z.output<Row>[]> => {
      const { signal } = query;
      const rows = await collectAllPages(path, listField, (page) => apiFetch(page, { signal, timeoutMs }));
      return readAnswerForQuery(query, z.array(row), rows);
    },
  });
}

/**
 * Like `readAllQuery`, but for planning, which must never use an incomplete list: fails if a row is missing or
 * malformed.
 */
export function readCompleteQuery<Row extends z.ZodType>(queryKey: QueryKey, path: ApiPath, row: Row) {
  return queryOptions({
    queryKey,
    queryFn: async ({ signal }): Promise<z.output<Row>[]> =>
      readAnswer(z.array(row), await fetchAllPages(path, (page) => apiFetch(page, { signal }))),
  });
}

/**
 * Further options for the list of a whole project, which can take dozens of requests. Writes don't wait until it is
 * refetched, so no input may be checked against it.
 */
export const longList = { meta: { isLong: true } } as const;

const REPEAT_MS = 10_000;

const Counted = lazySchema(() => z.object({ total: z.number() }).transform(({ total }) => total));

/** The number of rows in a paged list. `path` can be any page of it. */
export function countQuery(queryKey: QueryKey, path: ApiPath) {
  return { ...readQuery(queryKey, path, Counted), refetchInterval: repeatAfterFailure };
}

/** A refetch interval that retries after a failure, unless the server itself has refused the request. */
export function repeatAfterFailure({ state }: { state: { error: Error | null } }): number | false {
  const { error } = state;
  if (!error) return false;
  if (!(error instanceof ApiError)) return REPEAT_MS;
  const isRefused = error.hasOwnCode && !isTransientError(error);
  return isRefused ? false : Math.max(REPEAT_MS, error.retryAfterMs ?? 0);
}
