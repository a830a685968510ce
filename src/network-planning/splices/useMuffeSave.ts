import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchAnswer } from '../../core/api/findWritten.ts';
import { type ServerWrite, serverWrite } from '../../core/api/serverWrite.ts';
import type { Post } from '../../core/api/settleWrite.ts';
import { MuffeSaveInput, type MuffeWorkspace, WorkspaceSaved } from '../../core/contracts/networkPlanning.ts';
import { tryAnswer } from '../../core/contracts/readAnswer.ts';
import { usePlanAnswer } from '../../editing/writing/useFibreWrite.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { muffeWorkspaceQuery } from '../../splice-plans/muffeWorkspaceQuery.ts';
import { planPathOf } from '../../splice-plans/planKinds.ts';
import { readSavedVersion, versionToSend } from '../versionToSend.ts';
import type { TubeIndex } from './indexWorkspace.ts';
import { listPairs } from './muffePlanState.ts';
import type { MuffeWorkspaceProps } from './muffeWorkspaceProps.ts';
import { releaseReserves } from './releaseReserves.ts';
import type { MuffeDraft } from './useMuffeDraft.ts';

interface Options extends Omit<MuffeWorkspaceProps, 'onAsk'> {
  readonly tubes: TubeIndex;
  readonly planning: MuffeDraft;
}

export type MuffeSave = ReturnType<typeof useMuffeSave>;

/** Saves the choices for a closure. The user can make further choices during the save. */
export function useMuffeSave(options: Options) {
  const { projectId, muffeId, path, workspace, refresh, tubes, planning } = options;
  const cache = useQueryClient();
  const takeAnswer = usePlanAnswer();
  const { isPending, error, mutate, reset } = useServerWrite('fibre', { send, onAnswer: takeAnswer });
  const { draft } = planning;
  const [saved, setSaved] = useState<WorkspaceSaved>();

  /** Releases the reserves of the selected tubes first, since tubes in reserve can't be spliced. */
  async function send(write: ServerWrite, post: Post): Promise<unknown> {
    const { planId, version, pairs } = MuffeSaveInput.parse(write.body);
    const reservedIds = new Set(workspace.reserves.map(({ tubeId }) => tubeId));
    const freed = pairs
      .flatMap(({ sourceTubeId, targetTubeId }) => [sourceTubeId, targetTubeId])
      .flatMap((id) => (reservedIds.has(id) ? (tubes.byId.get(id) ?? []) : []));
    if (planId === null || version === null || freed.length === 0) return post(write);
    let current = version;
    try {
      await releaseReserves(cache, post, { kind: 'Muffe', projectId, planId, version }, freed, (next) => {
        current = next;
      });
      return await post({ ...write, body: { ...write.body, version: current } });
    } catch (failure) {
      // Releasing reserves has given the plan a new version. The choices must be based on it from now on.
      if (current !== version) await takeAnswer({ version: current }, write);
      throw failure;
    }
  }

  return {
    isPending,
    error,
    /** The answer to the last save. */
    saved,
    savePlan() {
      const input: MuffeSaveInput = {
        planId: workspace.plan?.id ?? null,
        version: versionToSend(draft, workspace),
        requestId: crypto.randomUUID(),
        pairs: listPairs(draft, tubes),
        reserveTubeIds: [...draft.reserves],
        evsChoices: [],
      };
      const search = searchAnswer(muffeWorkspaceQuery(projectId, muffeId), (now) => readSaved(now, input));
      const write = serverWrite<MuffeSaveInput>('POST', joinPaths(path, apiPath`/save`), input, search, {
        versionOf: planPathOf({ kind: 'Muffe', projectId, planId: input.planId ?? 'new' }),
        readVersion: readSavedVersion,
      });
      // The first save creates the plan.
      mutate(write, {
        isCreation: input.planId === null,
        onStored(answer) {
          setSaved(tryAnswer(WorkspaceSaved, answer).data);
          planning.finishSave(draft);
        },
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

/** Returns a substitute for a lost answer, or undefined if the plan doesn't contain everything that was sent. */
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
