import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { apiPath, withQuery } from '../../../core/api/apiPath.ts';
import { searchChange } from '../../../core/api/findWritten.ts';
import { queryKeys } from '../../../core/api/queryKeys.ts';
import { readQuery } from '../../../core/api/readQuery.ts';
import { serverWrite } from '../../../core/api/serverWrite.ts';
import {
  ERROR_REPORT_STATUSES,
  type ErrorReport,
  ErrorReportPage,
  type ErrorReportStatus,
  type ErrorReportUpdateInput,
} from '../../../core/contracts/errorReports.ts';
import { ErrorAlert } from '../../../core/ui/ErrorAlert.tsx';
import { FilterSelect } from '../../../core/ui/FilterSelect.tsx';
import { PagedList } from '../../../core/ui/PagedList.tsx';
import { useListPage } from '../../../core/ui/useListPage.ts';
import { useSearchParamState } from '../../../core/ui/useSearchParamState.ts';
import { useServerWrite } from '../../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import { allReportsQuery } from './allReportsQuery.ts';
import { ErrorReportRow } from './ErrorReportRow.tsx';
import './reports.css';
import { useRetainedReports } from './useRetainedReports.ts';

interface Props {
  readonly projectId: string;
  /** Whether the user is an administrator, who can review reports. */
  readonly admin: boolean;
}

const POLL_MS = 10_000;

/** The errors that users have reported in a project. */
export function ErrorReportCenter({ projectId, admin }: Props) {
  const { t } = useTexts();
  const [status, setStatus] = useSearchParamState('status');
  const [page, setPage] = useListPage();
  const query = useQuery({
    ...readQuery(
      queryKeys.errorReports(projectId, page, status),
      withQuery(apiPath`/projects/${projectId}/error-reports`, { page, ...(status && { status }) }),
      ErrorReportPage,
    ),
    // Replaces cached reports immediately. Otherwise the next poll would, perhaps just when the user is about to
    // click.
    staleTime: 0,
    refetchInterval: POLL_MS,
    placeholderData: keepPreviousData,
  });
  const { data } = query;
  const { reports, remember } = useRetainedReports({
    projectId,
    query,
    page: `${status} ${page}`,
    pollMs: POLL_MS,
  });
  const write = useServerWrite('correction', { isList: true });
  const pathOf = (reportId: string) => apiPath`/projects/${projectId}/error-reports/${reportId}`;

  /** Hides the last error, since it has nothing to do with another page or filter. */
  function show(step: () => void) {
    write.reset();
    step();
  }

  function review(report: ErrorReport, next: ErrorReportStatus, reason: string, onStored: () => void) {
    const { id, version } = report;
    const input: ErrorReportUpdateInput = { version, status: next, note: reason.trim() };
    const outcome = searchChange(allReportsQuery(projectId, next), (reports) =>
      reports.some((known) => known.id === id && (known.statusNote ?? '') === input.note),
    );
    write.mutate(serverWrite<ErrorReportUpdateInput>('PATCH', pathOf(id), input, outcome), {
      onStored() {
        remember({ ...report, version: version + 1, status: next, statusNote: input.note });
        onStored();
      },
    });
  }

  return (
    <>
      <div className="heading">
        <h2>
          {t('stage322.reports')} · {t('stage322.openCount', { count: data?.open ?? 0 })}
        </h2>
        <FilterSelect
          label={t('status')}
          value={status}
          onChange={(chosen) => show(() => setStatus(chosen))}
          options={ERROR_REPORT_STATUSES.map((value) => ({
            value,
            label: t(`stage322.reportStatus.${value}`),
          }))}
        />
      </div>
      <PagedList
        query={{ ...query, data: data && { items: reports, total: Math.max(data.total, reports.length) } }}
        page={page}
        onPage={(...turn) => show(() => setPage(...turn))}
        isNarrowed={status !== ''}
      >
        {(rows) => (
          <ul className="panel rows reports">
            {rows.map((report) => (
              <ErrorReportRow
                key={report.id}
                projectId={projectId}
                report={report}
                review={
                  admin
                    ? {
                        isBusy: write.isRunning(pathOf(report.id)),
                        onReview: (...decision) => review(report, ...decision),
                      }
                    : undefined
                }
              />
            ))}
          </ul>
        )}
      </PagedList>
      {write.error && (
        <div className="report-error">
          <ErrorAlert error={write.error} />
        </div>
      )}
    </>
  );
}
