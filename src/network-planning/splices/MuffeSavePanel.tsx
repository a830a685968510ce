import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type {
  MuffeSaveInput,
  MuffeWorkspace,
  WorkspaceApprovalInput,
} from '../../core/contracts/networkPlanning.ts';
import { useRezizMutation } from '../../editing/useRezizMutation.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { PlanningErrorBanner } from '../PlanningErrorBanner.tsx';
import { versionToSend } from '../versionToSend.ts';
import { FaultyPairs } from './FaultyPairs.tsx';
import { findFaultyPairs } from './findFaultyPairs.ts';
import type { TubeIndex } from './indexWorkspace.ts';
import type { MuffeQuestion } from './MuffePlanning.tsx';
import { hasChoices } from './muffePlanDraft.ts';
import { listPairs, listRemainingTubes } from './muffePlanState.ts';
import type { MuffeDraft } from './useMuffeDraft.ts';

interface Props {
  readonly projectId: string;
  readonly muffeId: string;
  readonly workspace: MuffeWorkspace;
  readonly tubes: TubeIndex;
  readonly planning: MuffeDraft;
  readonly reload: () => Promise<MuffeWorkspace | undefined>;
  readonly onAsk: (question: MuffeQuestion) => void;
}

/** What is left to do at a closure, and the way to save and approve its plan. */
export function MuffeSavePanel(props: Props) {
  const { projectId, muffeId, workspace, tubes, planning, reload, onAsk } = props;
  const { t } = useTexts();
  const { draft, isSaved } = planning;
  const save = useRezizMutation();
  const approval = useRezizMutation();
  const { plan, validation } = workspace;
  const isUnsaved = hasChoices(draft);
  const reserved = new Set([...workspace.reserves.map(({ tubeId }) => tubeId), ...draft.reserves]);
  const faults = findFaultyPairs(draft.mapping, { workspace, tubes, reserved });
  const remaining = listRemainingTubes(workspace, draft, tubes);
  const remainingCount = remaining.length - draft.reserves.length;
  const canApprove = plan && validation?.valid && !isUnsaved && !save.isPending;
  const path = apiPath`/projects/${projectId}/planning-workspace/MUFFE/${muffeId}`;
  const { requestId } = draft;

  function sendPlan() {
    approval.reset();
    const input: MuffeSaveInput = {
      planId: plan?.id ?? null,
      version: versionToSend(draft, workspace),
      requestId,
      pairs: listPairs(draft, tubes),
      reserveTubeIds: [...draft.reserves],
      evsChoices: [],
    };
    save.mutate(serverWrite<MuffeSaveInput>('POST', joinPaths(path, apiPath`/save`), input), {
      onSuccess: () => planning.finishSave(draft),
    });
  }

  function approve({ id: planId, version }: NonNullable<MuffeWorkspace['plan']>) {
    save.reset();
    const input = { planId, version, requestId };
    approval.mutate(serverWrite<WorkspaceApprovalInput>('POST', joinPaths(path, apiPath`/approve`), input));
  }

  function forgetFailure() {
    save.reset();
    approval.reset();
  }

  async function refresh() {
    const loaded = await reload();
    if (!loaded) return;
    planning.rebase(loaded);
    forgetFailure();
  }

  return (
    <section className="panel stack">
      {isUnsaved && <p className="soft">{t('planningFlow.memoryOnly')}</p>}
      <p>{t('planningFlow.remainingCount', { count: remainingCount })}</p>
      {draft.reserves.length > 0 && <p>{t('planningFlow.reserveCount', { count: draft.reserves.length })}</p>}
      {remaining.length > 0 && (
        <button type="button" onClick={() => onAsk('reserves')}>
          {t('planningFlow.reserveAction')}
        </button>
      )}
      <PlanningErrorBanner error={save.error ?? approval.error} refresh={() => void refresh()} />
      {save.error && isUnsaved && (
        <button
          type="button"
          onClick={() => {
            planning.reset();
            forgetFailure();
          }}
        >
          {t('planningFlow.discardLocal')}
        </button>
      )}
      <FaultyPairs
        muffeId={muffeId}
        workspace={workspace}
        tubes={tubes}
        planning={planning}
        faults={faults}
      />
      {isSaved && (
        <p role="status" className="done-note">
          {t('planningFlow.saved')}
        </p>
      )}
      {canApprove ? (
        <button type="button" className="primary" disabled={approval.isPending} onClick={() => approve(plan)}>
          {t('simplePlanning.approve')}
        </button>
      ) : (
        <button
          type="button"
          className="primary"
          disabled={save.isPending || faults.size > 0 || (!isUnsaved && isSaved)}
          onClick={sendPlan}
        >
          {t('planningFlow.savePlan')}
        </button>
      )}
      {isSaved && !canApprove && <p className="soft">{t('planningFlow.notReady')}</p>}
    </section>
  );
}
