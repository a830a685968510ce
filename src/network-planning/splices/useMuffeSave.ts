import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { MuffeSaveInput } from '../../core/contracts/networkPlanning.ts';
import { useRezizMutation } from '../../editing/useRezizMutation.ts';
import { versionToSend } from '../versionToSend.ts';
import type { TubeIndex } from './indexWorkspace.ts';
import { listPairs } from './muffePlanState.ts';
import type { MuffeWorkspaceProps } from './muffeWorkspaceProps.ts';
import type { MuffeDraft } from './useMuffeDraft.ts';

interface Options extends Pick<MuffeWorkspaceProps, 'path' | 'workspace' | 'refresh'> {
  readonly tubes: TubeIndex;
  readonly planning: MuffeDraft;
}

export type MuffeSave = ReturnType<typeof useMuffeSave>;

/** Saves the choices for a closure, also while one goes on to choose. */
export function useMuffeSave({ path, workspace, refresh, tubes, planning }: Options) {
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
      mutate(serverWrite<MuffeSaveInput>('POST', joinPaths(path, apiPath`/save`), input), {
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
