/*
 * Shows an administrator the work report of one project for a chosen period. The period exists
 * twice: `choice` is what the fields hold, and `shown` is what the query asks for, so editing a
 * field alone sends no request. A preset changes both at once, while the show button copies
 * `choice` into `shown`. ReportView gets `shown` together with the query, so its heading names the
 * days that were requested.
 */
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useParams } from 'react-router';
import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import type { User } from '../../core/contracts/accounts.ts';
import { PeriodReport } from '../../core/contracts/periodReport.ts';
import { REPORT_TIME_ZONE } from '../../core/display/berlinDay.ts';
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { KeepMounted } from '../../core/ui/KeepMounted.tsx';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { ConnectionRequiredNotice } from '../../offline/ui/ConnectionRequiredNotice.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { PeriodControls } from './PeriodControls.tsx';
import { choosePreset, type Period } from './periodChoice.ts';
import { ReportView } from './ReportView.tsx';
import './report.css';

interface Props {
  readonly user: User;
}

/** The work that was done in a project within a period, and the remaining work. */
export function PeriodReportScreen({ user }: Props) {
  const { localOnly } = useOfflineData();
  // Other roles get the error here, before ReportPage mounts and can send a request. The hook
  // stays above this return, since hooks must run in the same order on each render.
  if (user.role !== 'ADMIN') return <ErrorState error={new ApiError(403, 'FORBIDDEN')} />;
  return (
    <KeepMounted isAway={localOnly} notice={<ConnectionRequiredNotice />}>
      <ReportPage canAsk={!localOnly} />
    </KeepMounted>
  );
}

function ReportPage({ canAsk }: { readonly canAsk: boolean }) {
  const { t } = useTexts();
  const { id: projectId = '' } = useParams();
  const [choice, setChoice] = useState(() => choosePreset('today'));
  // Starts as today's choice, so the first report loads without a click.
  const [shown, setShown] = useState<Period>(choice);
  const query = useQuery({ ...reportQuery(projectId, shown), enabled: canAsk && projectId !== '' });

  // Stays visible while the next report is loading.
  const [projectName, setProjectName] = useState<string>();
  const reportedName = query.data?.projectName;
  // Setting state during rendering is fine here because the comparison is false once the name is
  // stored. Without it, the component would render endlessly.
  if (reportedName && reportedName !== projectName) setProjectName(reportedName);

  function show({ from, to }: Period) {
    // The same days give the same query key, so setting them again would load nothing. Asking
    // again for a period that is already shown therefore needs an explicit refetch.
    if (from === shown.from && to === shown.to) void query.refetch();
    else setShown({ from, to });
  }

  return (
    <>
      <PageHeader
        title={t('periodReport.title')}
        description={
          <>
            {projectName}
            <span className="v-desktop-only">
              {projectName && ' · '}
              {t('periodReport.subtitle')}
            </span>
          </>
        }
      />
      <PeriodControls
        projectId={projectId}
        choice={choice}
        onChoice={setChoice}
        onPreset={(preset) => {
          // Uses `preset` for both states, because `choice` keeps its old value until the next
          // render.
          setChoice(preset);
          setShown({ from: preset.from, to: preset.to });
        }}
        onShow={() => show(choice)}
        isFetching={query.isFetching}
      />
      <ReportView projectId={projectId} period={shown} query={query} />
    </>
  );
}

/**
 * Both days are part of the key, so each period has its own cache entry. The time zone is a
 * constant and can stay out of it.
 */
function reportQuery(projectId: string, { from, to }: Period) {
  return readQuery(
    queryKeys.periodReport(projectId, from, to),
    apiPath`/projects/${projectId}/reports/period?dateFrom=${from}&dateTo=${to}&tz=${REPORT_TIME_ZONE}`,
    PeriodReport,
    { timeoutMs: LONG_REQUEST_TIMEOUT_MS, lists: ['kvz', 'muffen', 'pops'] },
  );
}
