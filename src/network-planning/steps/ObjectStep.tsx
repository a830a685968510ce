import { useQuery } from '@tanstack/react-query';
import { Plus } from 'lucide-react';
import { Link } from 'react-router';
import { EmptyState } from '../../core/ui/EmptyState.tsx';
import { ListCount } from '../../core/ui/ListCount.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { ContinueLink } from '../ContinueLink.tsx';
import { PlanningTabs } from '../PlanningTabs.tsx';
import { type PlanningKind, pointListQuery } from '../planningKinds.ts';
import { InfiniteScrollRows } from './InfiniteScrollRows.tsx';

interface Props {
  readonly projectId: string;
  readonly kind: PlanningKind;
}

/** Step 1 of planning: lists the existing cabinets, closures or POPs, and adds new ones. */
export function ObjectStep({ projectId, kind }: Props) {
  const { t } = useTexts();
  const points = useQuery(pointListQuery(projectId, kind));
  const planning = `/projects/${projectId}/network-planning`;
  return (
    <>
      <PlanningTabs
        label={t('planningFlow.steps.objects')}
        current={kind}
        linkTo={(other) => `${planning}/objects?type=${other}`}
      />
      <div className="actions planning-actions">
        <Link to={`${planning}/${kind}/new`} className="button primary">
          <Plus size={20} aria-hidden />
          {t(`simplePlanning.add.${kind}`)}
        </Link>
        <ContinueLink to={`${planning}/cables`} next="planningFlow.steps.cables" />
      </div>
      {points.data?.length === 0 && (
        <EmptyState>
          <p>{t('planningFlow.entryHint')}</p>
        </EmptyState>
      )}
      {points.data && points.data.length > 0 && (
        <section className="panel">
          <ListCount count={points.data.length} />
          <InfiniteScrollRows key={kind} rows={points.data}>
            {({ id, label }) => <li key={id}>{label}</li>}
          </InfiniteScrollRows>
        </section>
      )}
      <QueryState query={points} />
    </>
  );
}
