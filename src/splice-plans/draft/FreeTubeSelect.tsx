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
  /** An empty string if no cable is chosen. */
  readonly cableId: string;
  /** The id of the chosen tube, or an empty string. */
  readonly value: string;
  readonly onChange: (tubeId: string) => void;
}

/**
 * Lets the user choose a tube that is still free in a draft. Starts again at the first page when the cable changes.
 */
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
  // Each new splice shortens the list, so the current page may no longer exist.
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
          // At a POP, only tubes with twelve fibres can be spliced, so the number is omitted.
          kind === 'Muffe' && `${tube.rezizCount}F`,
        ]
          .filter(Boolean)
          .join(' · ')
      }
      isDisabled={cableId === ''}
    />
  );
}
