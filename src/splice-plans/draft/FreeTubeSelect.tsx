import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { PagedSelect } from '../../core/ui/PagedSelect.tsx';
import { PAGE_SIZE } from '../../core/ui/Pagination.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { type PlanKind, planKinds } from '../planKinds.ts';
import { freeTubesQuery, namePlanTube } from '../planTubes.ts';
import type { DraftPlan } from './DraftPlan.ts';

interface Props {
  readonly kind: PlanKind;
  readonly projectId: string;
  readonly plan: Pick<DraftPlan, 'id' | 'cables'>;
  /** Empty for none. */
  readonly cableId: string;
  /** Of the tube; empty for none. */
  readonly value: string;
  readonly onChange: (tubeId: string) => void;
}

/** The choice of a tube that is still free in a draft. Another cable begins it afresh. */
export function FreeTubeSelect(props: Props) {
  return <TubeChoice key={props.cableId} {...props} />;
}

function TubeChoice({ kind, projectId, plan, cableId, value, onChange }: Props) {
  const { t } = useTexts();
  const [page, setPage] = useState(1);
  const tubes = useQuery({
    ...freeTubesQuery({ kind, projectId, planId: plan.id, connectionId: cableId }, page),
    placeholderData: keepPreviousData,
    enabled: cableId !== '',
  });
  // The list shrinks with every splice, down to a page before this one.
  const lastPage = Math.max(1, Math.ceil((tubes.data?.total ?? 0) / PAGE_SIZE));
  if (tubes.data && !tubes.isPlaceholderData && page > lastPage) setPage(lastPage);

  return (
    <PagedSelect
      label={t(planKinds[kind].tube)}
      query={tubes}
      page={page}
      onPage={setPage}
      value={value}
      onChange={onChange}
      describe={(tube) =>
        [
          namePlanTube(plan.cables, tube),
          // Splices at a POP take tubes of twelve fibres only.
          kind === 'Muffe' && `${tube.rezizCount}F`,
        ]
          .filter(Boolean)
          .join(' · ')
      }
      isDisabled={cableId === ''}
    />
  );
}
