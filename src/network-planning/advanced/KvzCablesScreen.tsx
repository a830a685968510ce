import { useQuery } from '@tanstack/react-query';
import { ArrowRight, Cable, ExternalLink, PackageOpen, PenTool, Plus, Split } from 'lucide-react';
import { Link, useParams } from 'react-router';
import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { EmptyState } from '../../core/ui/EmptyState.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useShownRecord } from '../../editing/useShownRecord.ts';
import { useKvz } from '../../objects/kvz/useKvz.ts';
import { planningCablesQuery } from '../../splice-plans/planningCablesQuery.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { CableName } from '../CableName.tsx';
import { DistributionPanel } from './DistributionPanel.tsx';
import { PointPage } from './PointPage.tsx';

/** Lists the cables of a cabinet, with links to the plans at their far ends. */
export function KvzCablesScreen() {
  const { t } = useTexts();
  const { id: projectId = '', ownerId: kvzId = '' } = useParams();
  const query = useKvz(projectId, kvzId);
  const kvz = useShownRecord(query);
  const cables = useQuery(planningCablesQuery(projectId, kvzId));
  const project = `/projects/${projectId}`;
  return (
    <>
      {kvz && (
        <PointPage
          back={`${project}/network-planning/kvz`}
          title={cleanLabel(kvz.number, 'KVz')}
          description={[cleanLabel(kvz.address, ''), `${t('plannedCassettes')}: ${kvz.plannedCassettes}`]
            .filter(Boolean)
            .join(' · ')}
          links={[
            [`${project}/splice-planning/kvz/${kvzId}`, 'simplePlanning.title', Split],
            [`${project}/network-planning/cables/new?kvz=${kvzId}`, 'manualPlanning.actions.newCable', Plus],
            [objectPath(projectId, 'Kvz', kvzId), 'manualPlanning.openWorkPage', ExternalLink],
          ]}
        >
          {cables.data?.length === 0 && <EmptyState />}
          {cables.data?.map((cable) => (
            <CablePanel
              key={cable.id}
              projectId={projectId}
              cable={cable}
              cables={cables.data}
              kvzId={kvzId}
            />
          ))}
          <QueryState query={cables} />
          <div className="stack">
            <p className="soft">{t('simplePlanning.kvzNext')}</p>
            <Link to={`${project}/network-planning/muffen/new`} className="button">
              {t('simplePlanning.nextMuffe')}
              <ArrowRight size={20} aria-hidden />
            </Link>
          </div>
        </PointPage>
      )}
      <QueryState query={query} />
    </>
  );
}

interface CableProps {
  readonly projectId: string;
  readonly cable: PlanningCable;
  readonly cables: readonly PlanningCable[];
  readonly kvzId: string;
}

function CablePanel({ projectId, cable, cables, kvzId }: CableProps) {
  const { t } = useTexts();
  const { id, popId } = cable;
  const project = `/projects/${projectId}`;
  const muffeId = popId ? null : (cable.muffeAId ?? cable.muffeBId);
  const ownerId = popId ?? muffeId;
  return (
    <section className="panel">
      <h2>
        <CableName cable={cable} cables={cables} hereId={kvzId} />
      </h2>
      <div className="actions">
        {ownerId && (
          <Link
            to={`${project}/network-planning/${popId ? 'popEvs' : 'muffen'}/${ownerId}/plan?cable=${id}`}
            className={cables.length === 1 ? 'button primary' : 'button'}
          >
            <PenTool size={20} aria-hidden />
            {t('manualPlanning.localPlan')}
          </Link>
        )}
        {muffeId && (
          <Link to={`${project}/kvz/${kvzId}/allocate/${muffeId}/${id}`} className="button">
            <PackageOpen size={20} aria-hidden />
            {t('reserveAllocation.title')}
          </Link>
        )}
        <Link to={`${project}/cables/${id}`} className="button">
          <Cable size={20} aria-hidden />
          {t('ui339.categories.cables')}
        </Link>
      </div>
      {ownerId && (
        <DistributionPanel projectId={projectId} ownerId={ownerId} pop={popId !== null} cable={cable} />
      )}
    </section>
  );
}
