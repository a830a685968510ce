import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAllQuery, readQuery } from '../../core/api/readQuery.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { EvsOccupancy, EvsOccupancyPage } from '../../core/contracts/documentPlanning.ts';
import type { OccupancyInput } from '../../core/contracts/planning.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { useListPage } from '../../core/ui/useListPage.ts';
import { useCableNames } from '../../editing/cables/useCableNames.ts';
import { editPath } from '../../editing/dialog/editObject.ts';
import { DecisionButton } from '../../editing/reason/DecisionButton.tsx';
import type { Reason } from '../../editing/reason/useReason.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { nameProposedTube } from './names.ts';
import { PlanLink } from './PlanSources.tsx';
import { SPLICE_PLANNING } from './useProposalWrites.ts';

interface Props {
  readonly projectId: string;
  readonly search: string;
  readonly reason: Reason;
}

/**
 * Lists the positions of each EVS with the tubes planned there. The office confirms an EVS once its real occupancy
 * is recorded.
 */
export function EvsOccupancyList({ projectId, search, reason }: Props) {
  const { t } = useTexts();
  const [page, setPage] = useListPage();
  const path = withQuery(apiPath`/projects/${projectId}/planning/evs`, { page, search });
  const query = useQuery({
    ...readQuery(queryKeys.splicePlanning(projectId, path), path, EvsOccupancyPage),
    placeholderData: keepPreviousData,
  });
  const positions = query.data?.items.flatMap((evs) => evs.positions) ?? [];
  const nameCable = useCableNames(
    projectId,
    positions.flatMap(({ assignments }) => assignments.map(({ sourceTube }) => sourceTube.connection)),
  );
  const write = useServerWrite('everything', { name: SPLICE_PLANNING, onAnswer: reason.markUsed });

  function confirm(evs: EvsOccupancy) {
    const versionOf = editPath({ projectId, kind: 'Evs', id: evs.id });
    const confirmPath = apiPath`/projects/${projectId}/planning/evs/${evs.id}/confirm-occupancy`;
    const search = searchConfirmation(projectId, evs);
    const input = { version: evs.version, confirmed: true as const, reason: reason.text };
    write.mutate(serverWrite<OccupancyInput>('POST', confirmPath, input, search, { versionOf }));
  }

  const nameEvs = ({ number, pop }: EvsOccupancy) =>
    `EVS ${number} · ${cleanLabel(pop.designation, t('projectAudit.kinds.Pop'))}`;

  return (
    <>
      <p className="soft">{t('planning.occupancyHint')}</p>
      {write.error && (
        <div className="write-error">
          <ErrorAlert error={write.error} />
        </div>
      )}
      <PagedList query={query} page={page} onPage={setPage} isNarrowed={search !== ''}>
        {(units) => (
          <ul className="plan-cards">
            {units.map((evs) => (
              <li key={evs.id} className="panel">
                <div className="heading">
                  <h3>{nameEvs(evs)}</h3>
                  <span className={`badge ${evs.occupancyConfirmedAt ? 'completed' : ''}`}>
                    {t(evs.occupancyConfirmedAt ? 'planning.occupancyKnown' : 'planning.occupancyUnknown')}
                  </span>
                </div>
                <p className="soft">{t('planning.unconfirmed', { count: evs.unconfirmed })}</p>
                <ul className="positions">
                  {evs.positions.map((position) => (
                    <li key={position.id}>
                      <b>
                        {position.cassetteNumber}/{position.code}
                      </b>{' '}
                      · {position.rezizRange.join('–')} · {t(`planning.positionStates.${position.state}`)}
                      {position.assignments.length > 0 && (
                        <small>
                          {position.assignments
                            .map(({ sourceTube }) => nameProposedTube(sourceTube, 'hk', nameCable))
                            .join(' · ')}
                        </small>
                      )}
                    </li>
                  ))}
                </ul>
                <fieldset className="actions" aria-label={nameEvs(evs)}>
                  <DecisionButton reason={reason} disabled={write.isPending} onClick={() => confirm(evs)}>
                    {t('planning.confirmOccupancy')}
                  </DecisionButton>
                  <PlanLink to={`${objectPath(projectId, 'Pop', evs.popId)}/evs/${evs.id}`} />
                </fieldset>
              </li>
            ))}
          </ul>
        )}
      </PagedList>
    </>
  );
}

function searchConfirmation(projectId: string, { id, popId, number, occupancyConfirmedAt }: EvsOccupancy) {
  const path = withQuery(apiPath`/projects/${projectId}/planning/evs`, { popId, search: number });
  return searchChange(
    readAllQuery(queryKeys.splicePlanning(projectId, path), path, EvsOccupancy),
    (units) => {
      const now = units.find((evs) => evs.id === id)?.occupancyConfirmedAt ?? null;
      return now !== null && now !== occupancyConfirmedAt;
    },
  );
}
