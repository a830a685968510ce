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
  /** Only those that are still open. */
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
  /** All splices that the search finds, or else the page that was asked for. */
  readonly isWhole: boolean;
  readonly pages: readonly ReadPage<Row>[];
}

/**
 * The splices of a plan as of a few seconds ago, a page at a time. What has left the server's page of open ones may be done,
 * or may only have moved: those of a plan in force are picked here, from all.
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
        // Without one that can't be read, the others would pass for all that is left to do.
        readPage: async (next) =>
          readAnswer(contract, await fetchPage({ page: next, remaining: false, search }, signal)),
        onPart(part) {
          // Fewer could pass for all that is left to do.
          if (pickOpen(part).length <= PAGE_SIZE) return;
          cache.setQueryData<Found<Row>>(queryKey, { search, isWhole, pages: part });
        },
      });
      return { search, isWhole, pages };
    },
    ...steadyPoll,
    // Opened again, the list begins with what is open then.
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
    // They may have been read a minute ago.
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
      // Read only after a failure, else each turn of the poll would draw the list anew.
      get isFetching() {
        return query.isFetching;
      },
    },
  };
}

/** Once done they keep their place: a line that moved up under the thumb would get the next tick. */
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
