import { hashKey, type Query, type QueryClient, type QueryKey } from '@tanstack/react-query';
import type { z } from 'zod';
import { readListing } from '../contracts/readAnswer.ts';

/** The query for which an answer is read. */
interface Asked {
  readonly client: QueryClient;
  readonly queryKey: QueryKey;
}

const leftOutRows = new WeakMap<Query, number>();
let isAnyLeftOut = false;

/** Validates an answer for a query, and remembers how many malformed rows were skipped. */
export function readAnswerForQuery<Contract extends z.ZodType>(
  { client, queryKey }: Asked,
  contract: Contract,
  answer: unknown,
  lists?: readonly string[],
): z.output<Contract> {
  const { data, leftOut } = readListing(contract, answer, lists);
  const query = client.getQueryCache().get(hashKey(queryKey));
  if (query) leftOutRows.set(query, leftOut);
  isAnyLeftOut ||= leftOut > 0;
  return data;
}

/** Returns how many rows are missing on the screens that are shown now, because they were malformed. */
export function countLeftOut(client: QueryClient): number {
  if (!isAnyLeftOut) return 0;
  const shown = client.getQueryCache().findAll({ type: 'active' });
  return shown.reduce((sum, query) => sum + (leftOutRows.get(query) ?? 0), 0);
}
