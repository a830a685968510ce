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
  /** Identifies the page of the list and its filter. */
  readonly page: string;
  readonly pollMs: number;
}

const none: readonly ErrorReport[] = [];

/**
 * Keeps the reports of a page in place, so that nothing moves when the user is about to click: a review can remove
 * a report from the filter, and the server lists new reports first. Reports that have left the page are fetched
 * separately. `remember` shows a report as it is after a review, until the server's answer contains the review.
 */
export function useRetainedReports({ projectId, query, page, pollMs }: Options) {
  const { data, isPlaceholderData, isFetchedAfterMount } = query;
  const listed = data?.items ?? none;
  // The list starts again when the data of another page arrives, and when the first answer replaces cached data.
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

/** Adds newer versions of reports. An answer that was requested before a review must not undo the review. */
function learn(known: ReadonlyMap<string, ErrorReport>, reports: readonly ErrorReport[]) {
  const news = reports.filter((report) => {
    const last = known.get(report.id);
    return last === undefined || (last !== report && last.version <= report.version);
  });
  return news.length > 0 ? new Map([...known, ...news.map((report) => [report.id, report] as const)]) : known;
}
