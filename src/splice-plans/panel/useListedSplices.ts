import { keepPreviousData, useQuery, useQueryClient } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import type { z } from 'zod';
import { steadyPoll } from '../../core/api/polls.ts';
import { queryKeys, type RezizTopic } from '../../core/api/queryKeys.ts';
import { readAnswerForQuery } from '../../core/api/readAnswerForQuery.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import type { SpliceProgress } from '../../core/contracts/splicePlans.ts';
import { cutPage, type ListPage } from '../../core/ui/PagedList.tsx';
import { PAGE_SIZE } from '../../core/ui/Pagination.tsx';
import { useRetainedRows } from '../../core/ui/useRetainedRows.ts';
import { type ReadPage, readSplices } from './readSplices.ts';

export interface Splice {
  readonly id: string;
  readonly progress: SpliceProgress;
}

interface Choice {
  readonly page: number;
  /** Whether to list only splices that are still open. */
  readonly remaining: boolean;
  readonly search: string;
}

interface Options<Row> {
  readonly topic: RezizTopic;
  readonly plan: { readonly id: string; readonly active: boolean };
  readonly contract: z.ZodType<ListPage<Row>>;
  readonly fetchPage: (choice: Choice, signal: AbortSignal) => Promise<unknown>;
}

interface Found<Row> {
  readonly search: string;
  /** Whether `pages` contains all splices that match the search, not only the requested page. */
  readonly isWhole: boolean;
  readonly pages: readonly ReadPage<Row>[];
}

/**
 * Lists the splices of a plan page by page, refetched every few seconds. For an active plan, open splices are
 * filtered here, from the complete list: in a list filtered by the server, a splice that disappears from a page may
 * be completed or may only have moved to another page.
 */
export function useListedSplices<Row extends Splice>({ topic, plan, contract, fetchPage }: Options<Row>) {
  const [choice, setChoice] = useState<Choice>({ page: 1, remaining: false, search: '' });
  const { page, remaining, search } = choice;
  const isWhole = remaining && plan.active;
  const cache = useQueryClient();
  const inSight = useRef<readonly Row[]>([]);

  const queryKey = queryKeys.reziz(topic, plan.id, isWhole ? 'open' : page, String(remaining), search);
  const query = useQuery({
    queryKey,
    async queryFn(asked): Promise<Found<Row>> {
      const { signal } = asked;
      if (!isWhole) {
        const found = readAnswerForQuery(asked, contract, await fetchPage(choice, signal));
        return { search, isWhole, pages: [{ ...found, readAt: Date.now() }] };
      }
      const pages = await readSplices({
        known: cache.getQueryData<Found<Row>>(queryKey)?.pages ?? [],
        isInSight: ({ id }) => inSight.current.some((row) => row.id === id),
        // Fails if a row is malformed. If the row were skipped, the others would look like all the work that is
        // left.
        readPage: async (next) =>
          readAnswer(contract, await fetchPage({ page: next, remaining: false, search }, signal)),
        onPart(part) {
          // A shorter list would look like all the work that is left.
          if (pickOpen(part).length <= PAGE_SIZE) return;
          cache.setQueryData<Found<Row>>(queryKey, { search, isWhole, pages: part });
        },
      });
      return { search, isWhole, pages };
    },
    ...steadyPoll,
    // Not cached, so that the list starts with the currently open splices when it is opened again.
    ...(isWhole && { gcTime: 0 }),
    placeholderData: keepPreviousData,
  });

  const { data } = query;
  const open = useOpenSplices(data);
  const shown = data?.isWhole ? cutPage(open, page) : data?.pages[0];
  inSight.current = shown?.items ?? [];

  function turnTo(next: number) {
    setChoice((last) => ({ ...last, page: next }));
    if (!data?.isWhole) return;
    // The rows of the next page may be a minute old. Once they count as visible, `readSplices` refetches them.
    inSight.current = cutPage(open, next).items;
    void query.refetch();
  }
  return {
    choice,
    narrow: (change: Partial<Choice>) => setChoice((last) => ({ ...last, page: 1, ...change })),
    turnTo,
    list: {
      data: shown,
      isPlaceholderData: query.isPlaceholderData,
      error: query.error,
      refetch: query.refetch,
      // A getter, since reading `isFetching` makes the list render again with every refetch. It is only read after
      // a failure.
      get isFetching() {
        return query.isFetching;
      },
    },
  };
}

/**
 * Completed splices stay in position. If the next row moved up, the user's next tap could complete the wrong
 * splice.
 */
function useOpenSplices<Row extends Splice>(found: Found<Row> | undefined): readonly Row[] {
  const pages = found?.isWhole ? found.pages : [];
  return useRetainedRows(
    pages.flatMap(({ items }) => items),
    pickOpen(pages),
    `${found?.isWhole} ${found?.search}`,
  );
}

function pickOpen<Row extends Splice>(pages: readonly ReadPage<Row>[]): readonly Row[] {
  return pages.flatMap(({ items }) => items.filter(({ progress }) => !progress.completed));
}
