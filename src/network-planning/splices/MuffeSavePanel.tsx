import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { MuffeSaveInput } from '../../core/contracts/networkPlanning.ts';
import { useRezizMutation } from '../../editing/useRezizMutation.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { canApprovePlan } from '../canApprovePlan.ts';
import { PlanApproval } from '../PlanApproval.tsx';
import { PlanningErrorBanner } from '../PlanningErrorBanner.tsx';
import { versionToSend } from '../versionToSend.ts';
import { FaultyPairs } from './FaultyPairs.tsx';
import { findFaultyPairs } from './findFaultyPairs.ts';
import { hasChoices } from './muffePlanDraft.ts';
import { listPairs, listRemainingTubes } from './muffePlanState.ts';
import type { MuffePlanningProps } from './muffeWorkspaceProps.ts';

/** What is left to do at a closure, and the way to save and approve its plan. */
export function MuffeSavePanel(props: MuffePlanningProps) {
  const { path, workspace, tubes, planning, refresh, onAsk } = props;
  const { draft, reserved, isSaved } = planning;
  const { t } = useTexts();
  const save = useRezizMutation();
  const isUnsaved = hasChoices(draft);
  const faults = findFaultyPairs(draft.mapping, { workspace, tubes, reserved });
  const remaining = listRemainingTubes(workspace, draft, tubes).length;
  const isReady = canApprovePlan(workspace) && !isUnsaved && !save.isPending;

  function savePlan() {
    const input: MuffeSaveInput = {
      planId: workspace.plan?.id ?? null,
      version: versionToSend(draft, workspace),
      requestId: draft.requestId,
      pairs: listPairs(draft, tubes),
      reserveTubeIds: [...draft.reserves],
      evsChoices: [],
    };
    save.mutate(serverWrite<MuffeSaveInput>('POST', joinPaths(path, apiPath`/save`), input), {
      onSuccess: () => planning.finishSave(draft),
    });
  }

  async function goOnWithChoices() {
    const fresh = await refresh();
    if (!fresh) return;
    planning.rebase(fresh);
    save.reset();
  }

  function discardChoices() {
    planning.reset();
    save.reset();
  }

  return (
    <section className="panel">
      <div>
        <p>{t('planningFlow.remainingCount', { count: remaining - draft.reserves.length })}</p>
        {draft.reserves.length > 0 && (
          <p>{t('planningFlow.reserveCount', { count: draft.reserves.length })}</p>
        )}
      </div>
      <FaultyPairs {...props} faults={faults} />
      <PlanningErrorBanner error={save.error} refresh={() => void goOnWithChoices()} />
      {isSaved && (
        <p role="status" className="done-note">
          {t('planningFlow.saved')}
        </p>
      )}
      <div className="actions">
        {!isReady && (
          <button
            type="button"
            className={isUnsaved ? 'primary' : undefined}
            disabled={save.isPending || faults.size > 0 || (!isUnsaved && isSaved)}
            onClick={savePlan}
          >
            {t('planningFlow.savePlan')}
          </button>
        )}
        {remaining > 0 && (
          <button type="button" onClick={() => onAsk('reserves')}>
            {t('planningFlow.reserveAction')}
          </button>
        )}
        {save.error && isUnsaved && (
          <button type="button" onClick={discardChoices}>
            {t('planningFlow.discardLocal')}
          </button>
        )}
      </div>
      {isUnsaved && <p className="soft">{t('planningFlow.memoryOnly')}</p>}
      {isSaved && !isReady && <p className="soft">{t('planningFlow.notReady')}</p>}
      {!isUnsaved && !save.isPending && <PlanApproval path={path} workspace={workspace} refresh={refresh} />}
    </section>
  );
}
