import { useQuery } from '@tanstack/react-query';
import { Plus } from 'lucide-react';
import { useState } from 'react';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useFocusOnChange } from '../../core/ui/useFocusOnChange.ts';
import { useDraftState } from '../../editing/forms/useDraftState.ts';
import { CableColorDot } from '../../splice-plans/CableColorDot.tsx';
import { type PopPlace, popWorkspacePath, popWorkspaceQuery } from '../../splice-plans/popWorkspaceQuery.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { InlineCableForm } from '../creation/InlineCableForm.tsx';
import { DraftToolsLink } from '../DraftToolsLink.tsx';
import { GuidedPlanApproval } from '../GuidedPlanApproval.tsx';
import { isPlanEditable } from '../isPlanEditable.ts';
import { LockedPlan } from '../LockedPlan.tsx';
import { listObstacles } from '../listObstacles.ts';
import { namePlanningCable } from '../namePlanningCable.ts';
import { networkPointLabel } from '../networkPointLabel.ts';
import { PlanningCableSelect } from '../PlanningCableSelect.tsx';
import { useWasListed } from '../useWasListed.ts';
import { PopCableWizard } from './PopCableWizard.tsx';
import type { PopWorkspaceProps } from './popWorkspaceQueries.ts';
import { SavedPlacements } from './SavedPlacements.tsx';
import './popPlanning.css';

/** Places the tubes that arrive at a POP on its splice units, one cable at a time. */
export function PopPlanningWorkspace(place: PopPlace) {
  const query = useQuery(popWorkspaceQuery(place));
  const refresh = async () => {
    const { data, isSuccess } = await query.refetch();
    return isSuccess ? data : undefined;
  };
  return (
    <>
      {query.data && <Workspace place={place} workspace={query.data} refresh={refresh} />}
      <QueryState query={query} />
    </>
  );
}

function Workspace(props: PopWorkspaceProps) {
  const { place, workspace, refresh } = props;
  const { projectId, popId } = place;
  const { cables, plan } = workspace;
  const { t } = useTexts();
  const [{ cable: cableId }, choose] = useDraftState(`pop-chooser:${projectId}${popId}`, () => ({
    cable: '',
  }));
  const [isAdding, setIsAdding] = useState(false);
  const heading = useFocusOnChange<HTMLHeadingElement>(String(isAdding));
  const cable = cables.find(({ id }) => id === cableId);
  const wasListed = useWasListed(cableId, cables);

  return (
    <>
      <h2 ref={heading} tabIndex={-1}>
        {networkPointLabel(workspace.owner, 'POP')}
      </h2>
      {isAdding ? (
        <InlineCableForm
          projectId={projectId}
          context={`pop${popId}`}
          source={{ type: 'POP', id: popId }}
          onDone={({ id }) => {
            choose({ cable: id });
            setIsAdding(false);
          }}
          onCancel={() => setIsAdding(false)}
        />
      ) : (
        <>
          {plan && !isPlanEditable(plan) && (
            <LockedPlan
              projectId={projectId}
              kind="popEvs"
              ownerId={popId}
              plan={plan}
              workspace={workspace}
            />
          )}
          <section
            className="panel pop-planning"
            aria-label={cable && namePlanningCable(cable, popId, cables)}
          >
            <div className={cable ? 'cable-choice chosen' : 'cable-choice'}>
              {cable && <CableColorDot color={cable.cableColor} />}
              <PlanningCableSelect
                cables={cables}
                hereId={popId}
                value={cable?.id ?? ''}
                onChange={(id) => choose({ cable: id })}
              />
              {(!plan || plan.status === 'DRAFT') && (
                <button type="button" onClick={() => setIsAdding(true)}>
                  <Plus size={20} aria-hidden />
                  <span>{t('simplePlanning.addCable')}</span>
                </button>
              )}
            </div>
            {cableId !== '' && wasListed && !cable && <p role="alert">{t('planningFlow.missingCable')}</p>}
            {cable ? (
              <PopCableWizard key={cable.id} {...props} cable={cable} />
            ) : (
              <GuidedPlanApproval
                kind="Pop"
                projectId={projectId}
                ownerId={popId}
                path={popWorkspacePath(place)}
                workspace={workspace}
                query={popWorkspaceQuery(place)}
                refresh={refresh}
              />
            )}
            {isPlanEditable(plan) && (
              <DraftToolsLink
                projectId={projectId}
                kind="popEvs"
                ownerId={popId}
                isNext={listObstacles(workspace).length > 0}
              />
            )}
          </section>
          <SavedPlacements popId={popId} workspace={workspace} />
        </>
      )}
    </>
  );
}
