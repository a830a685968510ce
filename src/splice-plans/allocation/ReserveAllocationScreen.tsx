import { useQuery } from '@tanstack/react-query';
import { Navigate, useNavigate, useParams } from 'react-router';
import { apiPath } from '../../core/api/apiPath.ts';
import type { User } from '../../core/contracts/accounts.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { BackLink } from '../../editing/BackLink.tsx';
import { useProjectCables } from '../../editing/cables/useProjectCables.ts';
import { useHeldWhileDirty } from '../../editing/forms/useHeldWhileDirty.ts';
import { useShownRecord } from '../../editing/useShownRecord.ts';
import { useTexts } from '../../translations/useTexts.ts';
import './allocation.css';
import { AllocationForm } from './AllocationForm.tsx';
import { allocationQuery, nameCableWithFibres } from './allocation.ts';
import { ReleaseForm } from './ReleaseForm.tsx';

/** Splices reserves of a closure onto the cable to a new cabinet, or releases them again. */
export function ReserveAllocationScreen({ user }: { readonly user: User }) {
  const { id: projectId = '' } = useParams();
  return user.role === 'ADMIN' ? <Allocation /> : <Navigate to={`/projects/${projectId}`} replace />;
}

function Allocation() {
  const { t } = useTexts();
  const navigate = useNavigate();
  const { id: projectId = '', kvzId = '', muffeId = '', connectionId: targetConnectionId = '' } = useParams();
  const path = apiPath`/projects/${projectId}/muffen/${muffeId}/reserve-allocation`;
  const ids = { kvzId, targetConnectionId };
  const query = useQuery(allocationQuery(path, ids));
  const view = useShownRecord(query);
  const cables = useProjectCables(projectId);
  // Keeps a refused release and its error on the screen if a colleague has released the last splice.
  const hasSplices = useHeldWhileDirty(view && view.currentAssignments.length > 0, view ? path : '');
  const back = (
    <BackLink
      to={`/projects/${projectId}/network-planning/advanced/kvz/${kvzId}/cables`}
      label="ui339.categories.cables"
    />
  );
  if (!view) {
    return (
      <>
        {back}
        <QueryState query={query} />
      </>
    );
  }

  const { kvz, muffe, targetCable } = view;
  const place = [kvz.number, cleanLabel(kvz.address, ''), muffe.designation].filter(Boolean).join(' · ');
  const step = {
    path,
    ids,
    view,
    cables,
    onDone: () => void navigate(objectPath(projectId, 'Muffe', muffeId)),
  };
  return (
    <>
      {back}
      <PageHeader
        title={t('reserveAllocation.title')}
        description={
          <>
            {place}
            <br />
            {t('reserveAllocation.targetCable')}:{' '}
            <b>{nameCableWithFibres({ id: targetConnectionId, ...targetCable }, cables)}</b>
          </>
        }
      />
      <QueryState query={query} />
      <AllocationForm {...step} />
      {hasSplices && <ReleaseForm {...step} />}
    </>
  );
}
