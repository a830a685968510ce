import { useState } from 'react';
import type { ErrorReport } from '../../../core/contracts/errorReports.ts';
import { useStandingIds } from '../../../core/ui/useStandingIds.ts';

interface ReportQuery {
  readonly data: { readonly items: readonly ErrorReport[] } | undefined;
  readonly isPlaceholderData: boolean;
  readonly isFetchedAfterMount: boolean;
}

const none: readonly ErrorReport[] = [];

/**
 * The reports of a page in the places that they had when it opened. A review carries a report out of the filter, and a new
 * one comes before all others: neither may move what somebody is about to press. `remember` takes a report as it is after a
 * review, for as long as the server's list doesn't tell.
 */
export function useStandingReports(query: ReportQuery, page: string) {
  const { data, isPlaceholderData, isFetchedAfterMount } = query;
  const listed = data?.items ?? none;
  // The former page stands until the next one is there, and what was kept of a page until it is fresh.
  const asked = `${page} ${isFetchedAfterMount}`;
  const [answered, setAnswered] = useState(asked);
  const shown = isPlaceholderData ? answered : asked;
  if (shown !== answered) setAnswered(shown);
  const ids = useStandingIds(
    listed.map(({ id }) => id),
    shown,
  );
  const [known, setKnown] = useState({ listed: none, reports: new Map<string, ErrorReport>() });
  const learn = (reports: readonly ErrorReport[]) =>
    new Map([...known.reports, ...reports.map((report) => [report.id, report] as const)]);
  const current = known.listed === listed ? known : { listed, reports: learn(listed) };
  if (current !== known) setKnown(current);
  return {
    reports: [...ids].flatMap((id) => current.reports.get(id) ?? []),
    remember(report: ErrorReport) {
      setKnown((latest) => {
        const isNews = (latest.reports.get(report.id)?.version ?? -1) < report.version;
        return isNews ? { ...latest, reports: new Map([...latest.reports, [report.id, report]]) } : latest;
      });
    },
  };
}
