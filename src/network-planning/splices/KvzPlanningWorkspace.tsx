import { useQuery } from '@tanstack/react-query';
import { ArrowRight, Plus } from 'lucide-react';
import { useState } from 'react';
import { Link } from 'react-router';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { ListedKvz, type PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { joinFailures } from '../../core/ui/joinFailures.ts';
import { LoadingState } from '../../core/ui/LoadingState.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useShownRecord } from '../../editing/useShownRecord.ts';
import { planningCablesQuery } from '../../splice-plans/planningCablesQuery.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { InlineCableForm } from '../creation/InlineCableForm.tsx';
import { networkPointLabel } from '../networkPointLabel.ts';
import { PlanningCableSelect } from '../PlanningCableSelect.tsx';
import { useWasListed } from '../useWasListed.ts';
import { KvzTubeActivation } from './KvzTubeActivation.tsx';

interface Props {
  readonly projectId: string;
  readonly kvzId: string;
}

/** Selects which tubes of its cables a cabinet uses. */
export function KvzPlanningWorkspace({ projectId, kvzId }: Props) {
  const kvzQuery = useQuery(
    readQuery(
      queryKeys.reziz('kvz-workspace', projectId, kvzId),
      apiPath`/projects/${projectId}/kvz/${kvzId}`,
      ListedKvz,
    ),
  );
  const cablesQuery = useQuery(planningCablesQuery(projectId, kvzId));
  const kvz = useShownRecord(kvzQuery);
  const cables = useShownRecord(cablesQuery);
  const failure = joinFailures([kvzQuery, cablesQuery]);
  return (
    <>
      {kvz && <h2>{networkPointLabel(kvz, 'KVZ')}</h2>}
      {failure && <QueryState query={failure} />}
      {kvz && cables && <KvzCables projectId={projectId} kvzId={kvzId} cables={cables} />}
      {!failure && !(kvz && cables) && <LoadingState />}
    </>
  );
}

function KvzCables({ projectId, kvzId, cables }: Props & { readonly cables: readonly PlanningCable[] }) {
  const { t } = useTexts();
  const [chosenId, setChosenId] = useState('');
  const wasListed = useWasListed(chosenId, cables);
  const [isAdding, setIsAdding] = useState(false);
  if (isAdding) {
    return (
      <InlineCableForm
        projectId={projectId}
        context={`kvz${kvzId}`}
        source={{ type: 'KVZ', id: kvzId }}
        onDone={({ id }) => {
          setChosenId(id);
          setIsAdding(false);
        }}
        onCancel={() => setIsAdding(false)}
      />
    );
  }
  const onlyCable = cables.length === 1 ? cables[0] : undefined;
  // Remembered, so that it stays selected when a colleague lays another cable.
  if (chosenId === '' && onlyCable) setChosenId(onlyCable.id);
  const cable = cables.find(({ id }) => id === chosenId) ?? (wasListed ? onlyCable : undefined);
  return (
    <>
      {/* A colleague may have removed the cable that the user has just laid, before it was in the list. */}
      {(cables.length > 1 || (onlyCable && !cable)) && (
        <PlanningCableSelect cables={cables} hereId={kvzId} value={cable?.id ?? ''} onChange={setChosenId} />
      )}
      {cables.length === 0 && <p>{t('planningFlow.kvzCableFirst')}</p>}
      {/* Only the user's own choice replaces a cable whose tubes are being selected. */}
      <KvzTubeActivation key={chosenId} projectId={projectId} cable={cable} hereId={kvzId} cables={cables} />
      <div className="actions">
        <button type="button" onClick={() => setIsAdding(true)}>
          <Plus size={20} aria-hidden />
          {t('simplePlanning.addCable')}
        </button>
        <Link className="button" to={`/projects/${projectId}/splice-planning/muffen`}>
          {t('planningFlow.toMuffe')}
          <ArrowRight size={20} aria-hidden />
        </Link>
      </div>
    </>
  );
}
