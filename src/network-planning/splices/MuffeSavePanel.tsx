import { RunButton } from '../../core/ui/RunButton.tsx';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { muffeWorkspaceQuery } from '../../splice-plans/muffeWorkspaceQuery.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { canApprovePlan } from '../canApprovePlan.ts';
import { DraftToolsLink } from '../DraftToolsLink.tsx';
import { GuidedPlanApproval } from '../GuidedPlanApproval.tsx';
import { listObstacles } from '../listObstacles.ts';
import { nameFarEnds } from '../namePlanningCable.ts';
import { PlanningErrorBanner } from '../PlanningErrorBanner.tsx';
import { FaultyPairs } from './FaultyPairs.tsx';
import { hasChoices } from './muffePlanDraft.ts';
import { listRemainingTubes } from './muffePlanState.ts';
import type { MuffePlanningProps } from './muffeWorkspaceProps.ts';

/** Shows what is left to do at a closure, and saves and approves its plan. */
export function MuffeSavePanel(props: MuffePlanningProps) {
  const { projectId, muffeId, path, workspace, tubes, planning, save, refresh, waiting, onAsk } = props;
  const { draft, faults, isSaved } = planning;
  const { t } = useTexts();
  const isUnsaved = hasChoices(draft);
  const remaining = listRemainingTubes(workspace, draft, tubes).length;
  const isReady = canApprovePlan(workspace) && !isUnsaved && !save.isPending;

  return (
    <section className="panel">
      <div>
        <p>{t('planningFlow.remainingCount', { count: remaining - draft.reserves.length })}</p>
        {draft.reserves.length > 0 && (
          <p>{t('planningFlow.reserveCount', { count: draft.reserves.length })}</p>
        )}
      </div>
      <FaultyPairs {...props} />
      {save.isPending && <SavingNote />}
      <PlanningErrorBanner error={save.error} refresh={() => void save.goOnWithChoices()} />
      {isSaved && (
        <p role="status" className={waiting.length > 0 ? undefined : 'done-note'}>
          {t('planningFlow.saved')}
        </p>
      )}
      {waiting.length > 0 && (
        <p role="status" className="due">
          {t('planningFlow.ticksWait', {
            places: waiting.map((cable) => nameFarEnds(cable, muffeId)).join(', '),
          })}
        </p>
      )}
      <div className="actions">
        {!isReady && (
          <RunButton
            className={isUnsaved ? 'primary' : undefined}
            isRunning={save.isPending}
            disabled={faults.size > 0 || (!isUnsaved && isSaved)}
            onClick={save.savePlan}
          >
            {t('planningFlow.savePlan')}
          </RunButton>
        )}
        {remaining > 0 && (
          <button type="button" onClick={() => onAsk('reserves')}>
            {t('planningFlow.reserveAction')}
          </button>
        )}
        {save.error && isUnsaved && (
          <button type="button" onClick={save.discardChoices}>
            {t('planningFlow.discardLocal')}
          </button>
        )}
      </div>
      {isUnsaved && <p className="soft">{t('planningFlow.memoryOnly')}</p>}
      {!isUnsaved && !save.isPending && (
        <GuidedPlanApproval
          kind="Muffe"
          projectId={projectId}
          ownerId={muffeId}
          path={path}
          workspace={workspace}
          query={muffeWorkspaceQuery(projectId, muffeId)}
          refresh={refresh}
          isWaiting={waiting.length > 0}
        />
      )}
      {workspace.plan && (
        <DraftToolsLink
          projectId={projectId}
          kind="muffen"
          ownerId={muffeId}
          isNext={!isUnsaved && listObstacles(workspace).length > 0}
        />
      )}
    </section>
  );
}
