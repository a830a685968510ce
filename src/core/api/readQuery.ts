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
  /** How long the server may take to begin its answer. */
  readonly timeoutMs?: number;
}

interface ListQuestion extends Question {
  /** The lists of the answer of which one odd row may be missing; its `items` unless named. */
  readonly lists?: readonly string[];
}

/** A question to the server, for `useQuery` and its like: it can be cancelled, and its answer keeps the contract. */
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

/** All rows of a paged list; `listField` names them in the answer. */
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

/** The same for planning, which fails rather than work on a part of the list. */
export function readCompleteQuery<Row extends z.ZodType>(queryKey: QueryKey, path: ApiPath, row: Row) {
  return queryOptions({
    queryKey,
    queryFn: async ({ signal }): Promise<z.output<Row>[]> =>
      readAnswer(z.array(row), await fetchAllPages(path, (page) => apiFetch(page, { signal }))),
  });
}

const REPEAT_MS = 10_000;

const Counted = lazySchema(() => z.object({ total: z.number() }).transform(({ total }) => total));

/** How long a paged list is; any page of it tells. */
export function countQuery(queryKey: QueryKey, path: ApiPath) {
  return { ...readQuery(queryKey, path, Counted), refetchInterval: repeatAfterFailure };
}

/** Asks again by itself once the line is good. What the server itself has refused stays refused. */
export function repeatAfterFailure({ state }: { state: { error: Error | null } }): number | false {
  const { error } = state;
  if (!error) return false;
  if (!(error instanceof ApiError)) return REPEAT_MS;
  const isRefused = error.hasOwnCode && !isTransientError(error);
  return isRefused ? false : Math.max(REPEAT_MS, error.retryAfterMs ?? 0);
}
