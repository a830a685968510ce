/*
 * Puts the status, progress, error, empty and loading displays side by side with constant input.
 * The errors are created on the spot, so no request has to fail to show them. The progress bars
 * get 120 and null, which are a value above 100 and no value at all.
 */
import { ApiError } from '../../src/core/api/ApiError.ts';
import { EmptyState } from '../../src/core/ui/EmptyState.tsx';
import { ErrorAlert } from '../../src/core/ui/ErrorAlert.tsx';
import { ErrorState } from '../../src/core/ui/ErrorState.tsx';
import { LoadingIndicator } from '../../src/core/ui/LoadingIndicator.tsx';
import { LoadingState } from '../../src/core/ui/LoadingState.tsx';
import { ProgressBar } from '../../src/core/ui/ProgressBar.tsx';
import { StatusBadge } from '../../src/core/ui/StatusBadge.tsx';
import { useTexts } from '../../src/translations/useTexts.ts';

/**
 * Each entry is also the React key of its badge, so it must not occur twice.
 */
const statuses = [
  'NOT_STARTED',
  'ARCHIVED',
  'ACTIVE',
  'IN_PROGRESS',
  'COMPLETED',
  'COMPLETED_WITH_ISSUES',
  'BLOCKED',
  'NEEDS_REVIEW',
  'SOMETHING_NEW',
];

/**
 * The retry handler does nothing, so a click leaves the error on display.
 */
export function States() {
  const { t } = useTexts();
  return (
    <>
      <section className="panel">
        <div className="actions">
          {statuses.map((status) => (
            <StatusBadge key={status} status={status} />
          ))}
        </div>
        <ProgressBar value={120} />
        <ProgressBar value={null} />
        <ErrorAlert error={new ApiError(409, 'STALE_WRITE')} />
        <p className="work-warning">{t('offline')}</p>
        <LoadingIndicator />
      </section>
      <ErrorState error={new ApiError(0, 'NETWORK_ERROR')} onRetry={() => {}} />
      <EmptyState title={t('noKvz')}>
        <p>{t('emptyMember')}</p>
      </EmptyState>
      <LoadingState />
    </>
  );
}
