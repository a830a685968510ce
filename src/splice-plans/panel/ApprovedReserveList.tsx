import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import type { MuffeSplicePlan } from '../../core/contracts/splicePlans.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { namePlanTube, planTubesQuery } from '../planTubes.ts';

interface Props {
  readonly projectId: string;
  readonly plan: MuffeSplicePlan;
  readonly connectionId: string;
  /** The name of the cable. */
  readonly label: string;
}

/** The tubes of a cable that a closure's plan keeps in reserve. */
export function ApprovedReserveList({ label, ...cable }: Props) {
  const { t } = useTexts();
  return (
    <CollapsibleSection title={`${label} · ${t('reziz.allocations.RESERVE')}`} onDemand>
      <ReserveTubes {...cable} />
    </CollapsibleSection>
  );
}

function ReserveTubes({ plan, ...cable }: Omit<Props, 'label'>) {
  const { t } = useTexts();
  const [page, setPage] = useState(1);
  const tubes = useQuery({
    ...planTubesQuery({ kind: 'Muffe', planId: plan.id, ...cable }, page),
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
                {namePlanTube(plan.cables, tube)} · {t('reziz.allocations.RESERVE')}
              </li>
            ))}
        </ul>
      )}
    </PagedList>
  );
}
