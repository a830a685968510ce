import { useQuery } from '@tanstack/react-query';
import { type RefObject, useId, useState } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import { type CloudConfig, type CloudJob, CloudJobAnswer } from '../../core/contracts/cloudStorage.ts';
import { REPORT_TIME_ZONE } from '../../core/display/berlinDay.ts';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { formatFileSize } from '../../core/display/formatFileSize.ts';
import { PathText } from '../../core/ui/PathText.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { StatusBadge } from '../../core/ui/StatusBadge.tsx';
import { useFocusWhenLost } from '../../core/ui/useFocusWhenLost.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { cloudJobsQuery } from './cloudJobsQuery.ts';
import { searchCloudJob } from './searchCloudJob.ts';
import { UploadCounters } from './UploadCounters.tsx';
import { type CloudOutcomes, useCloudCommand, withDetail } from './useCloudOutcomes.ts';

interface Props {
  readonly queue: CloudConfig['queue'];
  readonly outcomes: CloudOutcomes;
  readonly place: RefObject<HTMLElement | null>;
}

/** The latest uploads. Failed ones can be retried. */
export function CloudJobLog({ queue, outcomes, place }: Props) {
  const { t, tFirst } = useTexts();
  const { localOnly } = useOfflineData();
  const jobs = useQuery({ ...cloudJobsQuery(), enabled: !localOnly });
  const retry = useCloudCommand(outcomes, CloudJobAnswer, ({ job }) => {
    if (job.status === '') return;
    const hasFailed = job.status === 'FAILED';
    const status = tFirst([`cloudStorage.jobStatuses.${job.status}`]) ?? job.status;
    outcomes.tell(withDetail(status, hasFailed ? job.lastError : job.remotePath), hasFailed);
  });
  const items = jobs.data?.items ?? [];
  const [retriedId, setRetriedId] = useState('');
  const isOpen = items.some(({ id, status }) => id === retriedId && status === 'FAILED');
  // The retry button disappears once the upload is no longer marked as failed, so the log takes the focus.
  useFocusWhenLost(place, isOpen ? '' : retriedId);

  function retryJob({ id }: CloudJob) {
    setRetriedId(id);
    retry.run(
      apiPath`/cloud/jobs/${id}/retry`,
      searchCloudJob((job) => job.id === id),
    );
  }

  return (
    <section ref={place} tabIndex={-1} className="panel cloud-log">
      <div className="heading">
        <h2>{t('cloudStorage.jobsSection')}</h2>
        <UploadCounters queue={queue} />
      </div>
      <QueryState query={jobs} />
      {jobs.data && items.length === 0 && <p className="soft">{t('cloudStorage.jobsEmpty')}</p>}
      {items.length > 0 && (
        <ul className="rows cloud-jobs">
          {items.map((job) => (
            <JobRow key={job.id} job={job} isRetrying={retry.isPending} onRetry={() => retryJob(job)} />
          ))}
        </ul>
      )}
    </section>
  );
}

const badges = {
  PENDING: 'pending',
  PROCESSING: 'in_progress',
  SUCCEEDED: 'completed',
  FAILED: 'blocked',
} as const satisfies Record<CloudJob['status'], string>;

interface RowProps {
  readonly job: CloudJob;
  readonly isRetrying: boolean;
  readonly onRetry: () => void;
}

function JobRow({ job, isRetrying, onRetry }: RowProps) {
  const { t, locale } = useTexts();
  const pathId = useId();
  const time = formatDateTime(job.completedAt ?? job.createdAt, locale, REPORT_TIME_ZONE);
  return (
    <li>
      <div className="cloud-badges">
        <span className="badge">{t(`cloudStorage.jobKinds.${job.kind}`)}</span>
        <StatusBadge
          status={badges[job.status] ?? job.status}
          label={t(`cloudStorage.jobStatuses.${job.status}`)}
        />
        {job.prunedAt && <span className="badge">{t('cloudStorage.prunedBadge')}</span>}
      </div>
      <div className="cloud-file">
        <p id={pathId} className="cloud-path">
          <PathText text={job.remotePath} />
        </p>
        {job.lastError && <p className="cloud-error">{job.lastError}</p>}
      </div>
      <small>{job.fileSizeBytes ? `${time} · ${formatFileSize(job.fileSizeBytes)}` : time}</small>
      {job.status === 'FAILED' && (
        <RunButton isRunning={isRetrying} aria-describedby={pathId} onClick={onRetry}>
          {t('cloudStorage.retryJobBtn')}
        </RunButton>
      )}
    </li>
  );
}
