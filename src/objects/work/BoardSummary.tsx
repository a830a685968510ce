import { RotateCw, Smartphone } from 'lucide-react';
import { Link } from 'react-router';
import type { WorkSummary } from '../../core/contracts/work.ts';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { nameObjectState } from '../../core/display/nameState.ts';
import { useIsOnline } from '../../core/platform/useIsOnline.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { FactList } from '../../core/ui/FactList.tsx';
import { ProgressBar } from '../../core/ui/ProgressBar.tsx';
import type { ShownQuery } from '../../core/ui/QueryState.tsx';
import { LatestComments } from '../../editing/comments/LatestComments.tsx';
import { WorkDelivery } from '../../offline/ui/WorkDelivery.tsx';
import { useTexts } from '../../translations/useTexts.ts';

interface HeadProps {
  readonly work: WorkSummary;
  readonly query: ShownQuery;
  readonly projectId: string;
}

/** The progress of a project, and how recent the data is. */
export function BoardHead({ work, query, projectId }: HeadProps) {
  const { t, locale } = useTexts();
  const isOnline = useIsOnline();
  const { overall, updatedAt } = work;
  const isCurrent = isOnline && !query.error;
  return (
    <section className="board-head">
      <h2>{t('work.title')}</h2>
      <ProgressBar value={overall.percent} label={t('work.progress')} />
      <div className="ways">
        <button
          type="button"
          className="icon"
          disabled={!isOnline}
          aria-label={t('retry')}
          title={t('retry')}
          onClick={() => void query.refetch()}
        >
          <RotateCw size={20} aria-hidden />
        </button>
        <Link to={`/offline?project=${projectId}`} className="button" title={t('offlineField.open')}>
          <Smartphone size={20} aria-hidden />
          <span className="text">{t('offlineField.open')}</span>
        </Link>
      </div>
      <p className="soft">
        <span className={isCurrent ? undefined : 'outdated'}>
          {t(isCurrent ? 'work.current' : 'work.stale')} · {formatDateTime(updatedAt, locale)}
        </span>
        {overall.planningComplete === false && <span className="outdated"> · {t('work.incomplete')}</span>}{' '}
        <WorkDelivery projectId={projectId} />
      </p>
      <ErrorAlert error={query.error} />
    </section>
  );
}

/** The numbers of objects by state and kind, the latest changes, and the latest comments. */
export function BoardNews({ work, projectId }: Pick<HeadProps, 'work' | 'projectId'>) {
  const { t, tFirst, locale } = useTexts();
  return (
    <>
      <CollapsibleSection title={t('work.objectCounts')}>
        <p className="counts">
          {Object.entries(work.counts).map(([state, count]) => (
            <span key={state} className={`badge ${state.toLowerCase()}`}>
              {nameObjectState(state)}: {count}
            </span>
          ))}
        </p>
        {Object.entries(work.objectCounts).map(([kind, counts]) => (
          <div key={kind}>
            <h3>{kind}</h3>
            <FactList
              facts={Object.entries(counts).map(([name, count]) => [
                tFirst([`work.counts.${name}`]) ?? name,
                count,
              ])}
            />
          </div>
        ))}
        <p className="soft">{t('work.formula')}</p>
      </CollapsibleSection>
      <CollapsibleSection title={t('work.activity')}>
        <ul className="rows">
          {work.activity.map(({ id, actor, action, createdAt }) => (
            <li key={id}>
              {actor.name} · {tFirst([`work.actions.${action}`]) ?? t('work.changed')} ·{' '}
              {formatDateTime(createdAt, locale)}
            </li>
          ))}
        </ul>
      </CollapsibleSection>
      <CollapsibleSection title={t('comments')} onDemand>
        <LatestComments projectId={projectId} comments={work.comments} listed={work.objects} />
      </CollapsibleSection>
    </>
  );
}
