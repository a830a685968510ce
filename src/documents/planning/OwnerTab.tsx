import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { ChevronLeft, ChevronRight } from 'lucide-react';
import { useEffect, useEffectEvent } from 'react';
import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { PlanningOwners } from '../../core/contracts/documentPlanning.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useListPage } from '../../core/ui/useListPage.ts';
import { useSearchParamState } from '../../core/ui/useSearchParamState.ts';
import type { Reason } from '../../editing/reason/useReason.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { EvsOccupancyList } from './EvsOccupancyList.tsx';
import { GenerateProposals } from './GenerateProposals.tsx';
import { nameOwner } from './names.ts';
import { PlanLink } from './PlanSources.tsx';

interface Props {
  readonly projectId: string;
  readonly lists: 'plans' | 'evs';
  readonly reason: Reason;
  readonly onGenerated: () => void;
}

/**
 * Proposes splices for a closure or POP. Below that, lists the closures with their plans, or the EVS of the POPs.
 */
export function OwnerTab({ projectId, lists, reason, onGenerated }: Props) {
  const { t } = useTexts();
  const [search] = useSearchParamState('search');
  // The list of EVS has its own page.
  const [page, setPage] = useListPage(lists === 'evs' ? 'ownerPage' : 'page');
  const path = withQuery(apiPath`/projects/${projectId}/planning/owners`, { page, search });
  const query = useQuery({
    ...readQuery(queryKeys.splicePlanning(projectId, path), path, PlanningOwners),
    placeholderData: keepPreviousData,
  });
  const { data: owners, isPlaceholderData } = query;
  const isEmpty = owners?.muffen.length === 0 && owners.pops.length === 0 && !isPlaceholderData;
  const isBeyond = isEmpty && page > 1;
  // The server sends no total, so only an empty list shows that the page is past the end.
  const turnBack = useEffectEvent((from: number) => setPage(from - 1, 'in place'));
  useEffect(() => {
    if (isBeyond) turnBack(page);
  }, [isBeyond, page]);
  return (
    <>
      <GenerateProposals projectId={projectId} owners={owners} reason={reason} onGenerated={onGenerated} />
      {(page > 1 || owners?.hasNext) && (
        <div className="pagination">
          <RunButton disabled={page <= 1} onClick={() => setPage(page - 1)}>
            <ChevronLeft size={20} aria-hidden />
            {t('planning.previousPage')}
          </RunButton>
          <span>{t('documents.pageNumber', { page })}</span>
          <RunButton disabled={!owners?.hasNext} onClick={() => setPage(page + 1)}>
            {t('planning.nextPage')}
            <ChevronRight size={20} aria-hidden />
          </RunButton>
        </div>
      )}
      <QueryState query={query} />
      {lists === 'evs' ? (
        <EvsOccupancyList projectId={projectId} search={search} reason={reason} />
      ) : (
        <ul className="plan-cards">
          {owners?.muffen.map((muffe) => (
            <li key={muffe.id} className="panel">
              <div className="heading">
                <div>
                  <h3>{nameOwner({ muffe })}</h3>
                  {muffe.splicePlans.map(({ id, revision, status }) => (
                    <p key={id} className="soft">
                      {t('planning.revision', { number: revision })} · {t(`planning.status.${status}`)}
                    </p>
                  ))}
                </div>
                <PlanLink to={objectPath(projectId, 'Muffe', muffe.id)} />
              </div>
            </li>
          ))}
        </ul>
      )}
    </>
  );
}
