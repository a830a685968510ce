import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import type { ErrorReport } from '../../../core/contracts/errorReports.ts';
import { useRetainedIds } from '../../../core/ui/useRetainedIds.ts';
import { allReportsQuery } from './allReportsQuery.ts';

interface Options {
  readonly projectId: string;
  readonly query: {
    readonly data: { readonly items: readonly ErrorReport[] } | undefined;
    readonly isPlaceholderData: boolean;
    readonly isFetchedAfterMount: boolean;
  };
  /** Names the page and what it is narrowed by. */
  readonly page: string;
  readonly pollMs: number;
}

const none: readonly ErrorReport[] = [];

/**
 * The reports of a page in the places that they had when it opened. A review carries a report out of the filter, and a new
 * one comes before all others: neither may move what somebody is about to press. What the page no longer names is asked for
 * elsewhere. `remember` takes a report as it is after a review, for as long as the server doesn't tell.
 */
export function useRetainedReports({ projectId, query, page, pollMs }: Options) {
  const { data, isPlaceholderData, isFetchedAfterMount } = query;
  const listed = data?.items ?? none;
  // The former page stands until the next one is there, and what was kept of a page until it is fresh.
  const asked = `${page} ${isFetchedAfterMount}`;
  const [answered, setAnswered] = useState(asked);
  const shown = isPlaceholderData ? answered : asked;
  if (shown !== answered) setAnswered(shown);
  const ids = useRetainedIds(
    listed.map(({ id }) => id),
    shown,
  );

  const missing = new Set(ids);
  for (const { id } of listed) missing.delete(id);
  const { data: all = none } = useQuery({
    ...allReportsQuery(projectId),
    enabled: missing.size > 0,
    staleTime: 0,
    refetchInterval: pollMs,
  });
  const [known, setKnown] = useState<ReadonlyMap<string, ErrorReport>>(new Map());
  const current = learn(known, [...listed, ...all.filter(({ id }) => missing.has(id))]);
  if (current !== known) setKnown(current);
  return {
    reports: [...ids].flatMap((id) => current.get(id) ?? []),
    remember: (report: ErrorReport) => setKnown((latest) => learn(latest, [report])),
  };
}

/** An answer that was on its way before a review doesn't take that back. */
function learn(known: ReadonlyMap<string, ErrorReport>, reports: readonly ErrorReport[]) {
  const news = reports.filter((report) => {
    const last = known.get(report.id);
    return last === undefined || (last !== report && last.version <= report.version);
  });
  return news.length > 0 ? new Map([...known, ...news.map((report) => [report.id, report] as const)]) : known;
}
