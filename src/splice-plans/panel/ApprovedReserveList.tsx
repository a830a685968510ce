import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, joinPaths, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { CableTube } from '../../core/contracts/cables.ts';
import { pageOf } from '../../core/contracts/fields.ts';
import { formatTube } from '../../core/display/formatTube.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { planKinds } from '../planKinds.ts';

interface Props {
  readonly projectId: string;
  readonly planId: string;
  readonly connectionId: string;
  /** Of the cable. */
  readonly label: string;
}

const TubePage = pageOf(CableTube);

/** The tubes of a cable that a closure's plan keeps in reserve. */
export function ApprovedReserveList({ label, ...cable }: Props) {
  const { t } = useTexts();
  return (
    <CollapsibleSection title={`${label} · ${t('reziz.allocations.RESERVE')}`} onDemand>
      <ReserveTubes {...cable} />
    </CollapsibleSection>
  );
}

function ReserveTubes({ projectId, planId, connectionId }: Omit<Props, 'label'>) {
  const { t } = useTexts();
  const [page, setPage] = useState(1);
  const path = joinPaths(planKinds.Muffe.planPath(projectId, planId), apiPath`/tubes`);
  const tubes = useQuery({
    ...readQuery(
      queryKeys.reziz('approvedMuftReserves', planId, connectionId, page),
      withQuery(path, { connectionId, page }),
      TubePage,
    ),
    placeholderData: keepPreviousData,
  });
  return (
    <PagedList query={tubes} page={page} onPage={setPage}>
      {(rows) => (
        <ul className="reserve-tubes">
          {rows
            .filter(({ allocation }) => allocation === 'RESERVE')
            .map((tube) => (
              <li key={tube.id}>
                {formatTube(tube)} · {t('reziz.allocations.RESERVE')}
              </li>
            ))}
        </ul>
      )}
    </PagedList>
  );
}
