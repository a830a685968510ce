import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchAnswer } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { MuffeSaveInput, MuffeWorkspace, WorkspaceSaved } from '../../core/contracts/networkPlanning.ts';
import { useRezizMutation } from '../../editing/useRezizMutation.ts';
import { muffeWorkspaceQuery } from '../../splice-plans/muffeWorkspaceQuery.ts';
import { versionToSend } from '../versionToSend.ts';
import type { TubeIndex } from './indexWorkspace.ts';
import { listPairs } from './muffePlanState.ts';
import type { MuffeWorkspaceProps } from './muffeWorkspaceProps.ts';
import type { MuffeDraft } from './useMuffeDraft.ts';

interface Options extends Omit<MuffeWorkspaceProps, 'onAsk'> {
  readonly tubes: TubeIndex;
  readonly planning: MuffeDraft;
}

export type MuffeSave = ReturnType<typeof useMuffeSave>;

/** Saves the choices for a closure, also while one goes on to choose. */
export function useMuffeSave(options: Options) {
  const { projectId, muffeId, path, workspace, refresh, tubes, planning } = options;
  const { isPending, error, mutate, reset } = useRezizMutation();
  const { draft } = planning;
  return {
    isPending,
    error,
    savePlan() {
      const input: MuffeSaveInput = {
        planId: workspace.plan?.id ?? null,
        version: versionToSend(draft, workspace),
        requestId: draft.requestId,
        pairs: listPairs(draft, tubes),
        reserveTubeIds: [...draft.reserves],
        evsChoices: [],
      };
      const search = searchAnswer(muffeWorkspaceQuery(projectId, muffeId), (now) => readSaved(now, input));
      mutate(serverWrite<MuffeSaveInput>('POST', joinPaths(path, apiPath`/save`), input, search), {
        onStored: () => planning.finishSave(draft),
      });
    },
    async goOnWithChoices() {
      const fresh = await refresh();
      if (!fresh) return;
      planning.rebase(fresh);
      reset();
    },
    discardChoices() {
      planning.reset();
      reset();
    },
  };
}

/** What the save would have answered, once the workspace holds all of it. */
function readSaved(
  { plan, assignments, reserves }: MuffeWorkspace,
  { pairs, reserveTubeIds }: MuffeSaveInput,
): WorkspaceSaved | undefined {
  const sources = new Map(assignments.map(({ targetTubeId, sourceTubeId }) => [targetTubeId, sourceTubeId]));
  const reservedIds = new Set(reserves.map(({ tubeId }) => tubeId));
  const isSaved =
    pairs.every(({ sourceTubeId, targetTubeId }) => sources.get(targetTubeId) === sourceTubeId) &&
    reserveTubeIds.every((id) => reservedIds.has(id));
  return plan && isSaved ? { version: plan.version } : undefined;
}
