/*
 * Tells in a status region how a splice came to be completed, or how its saving is going. The
 * state of the save comes before the origin, and a carried-over splice also gets a line with
 * reason, time, source revision and person.
 */
import { Link } from 'react-router';
import type { SpliceProgress } from '../core/contracts/splicePlans.ts';
import { formatDateTime } from '../core/display/formatDateTime.ts';
import { useTexts } from '../translations/useTexts.ts';
import { objectRoute } from './objectRoute.ts';

interface Props {
  readonly progress: SpliceProgress;
  /** Whether the caller is saving this progress. `error` is the error of the last save. */
  readonly pending: boolean;
  readonly error: unknown;
  readonly projectId?: string;
}

/** Shows whether a splice was completed by a crew or carried over from an earlier revision. */
export function ExecutionOrigin({ progress, pending, error, projectId }: Props) {
  const { t } = useTexts();
  // The source alone isn't enough: a splice that is no longer completed shows no origin.
  const isCarried = progress.completed && progress.completionSource === 'CARRIED';

  // The order matters: a retry under way hides the last error, and an error hides the origin. An
  // unfinished splice yields null, which leaves the region empty.
  function describe() {
    if (pending) return t('stage322.saving');
    if (error) return t('stage322.saveError');
    if (isCarried) return t('stage322.carried');
    return progress.completed ? t('stage322.worker') : null;
  }

  return (
    <div role="status" className="stack">
      {describe()}
      {isCarried && <CarriedFrom progress={progress} projectId={projectId} />}
    </div>
  );
}

/**
 * The link needs both the project and the source. Without either, the bare id of the earlier
 * assignment is shown.
 */
function CarriedFrom({ progress, projectId }: Pick<Props, 'progress' | 'projectId'>) {
  const { t, locale } = useTexts();
  const { carrySource, carriedFromId, carryReason, carryConfirmedAt } = progress;
  return (
    <small>
      {carryReason} · {formatDateTime(carryConfirmedAt, locale)} ·{' '}
      {projectId && carrySource ? (
        <Link to={objectRoute(projectId, { ...carrySource, kind: 'SplicePlan', id: carrySource.planId })}>
          {t('editing.planRevision', { revision: carrySource.revision })}
        </Link>
      ) : (
        carriedFromId
      )}{' '}
      · {carrySource?.completedBy?.name}
    </small>
  );
}
