import { useQueryClient } from '@tanstack/react-query';
import { useLayoutEffect, useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchAnswer } from '../../core/api/findWritten.ts';
import { type ServerWrite, serverWrite } from '../../core/api/serverWrite.ts';
import type { Post } from '../../core/api/settleWrite.ts';
import {
  PlacementPreview,
  type PlanningCable,
  PopSaveInput,
  type PopWorkspace,
  WorkspaceSaved,
} from '../../core/contracts/networkPlanning.ts';
import { readAnswer, tryAnswer } from '../../core/contracts/readAnswer.ts';
import { useDraftState } from '../../editing/forms/useDraftState.ts';
import { useMarkDraftDirty } from '../../editing/forms/useMarkDraftDirty.ts';
import { usePlanAnswer } from '../../editing/writing/useFibreWrite.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { planPathOf } from '../../splice-plans/planKinds.ts';
import { popWorkspacePath, popWorkspaceQuery } from '../../splice-plans/popWorkspaceQuery.ts';
import { releaseReserves } from '../splices/releaseReserves.ts';
import { readSavedVersion } from '../versionToSend.ts';
import { listOpenTubes, type PopCable, readPopCable } from './popCable.ts';
import {
  isStored,
  makeSaveInput,
  type PopDraft,
  placeTubes,
  rebasePopDraft,
  reconcilePopDraft,
  removeSaved,
  startPopDraft,
} from './popDraft.ts';
import { evsOptionsQuery, type PopWorkspaceProps } from './popWorkspaceQueries.ts';

interface Input extends PopWorkspaceProps {
  readonly cable: PlanningCable;
  readonly popCable: PopCable;
}

/** Keeps the choices for a cable at a POP in step with the plan, and previews and saves the placement. */
export function usePopPlacement({ place, workspace, refresh, cable, popCable }: Input) {
  const { projectId, popId } = place;
  const { plan } = workspace;
  const key = `pop-checkbox:${projectId}${popId}${cable.id}`;
  const [kept, setDraft] = useDraftState<PopDraft>(key, () => startPopDraft(popId));
  const hasChoices = kept.planVersion !== undefined;
  const release = useMarkDraftDirty(key, hasChoices);
  // A layout effect, so that outdated choices are never painted.
  useLayoutEffect(() => setDraft((current) => reconcilePopDraft(current, popCable)), [setDraft, popCable]);

  const cache = useQueryClient();
  const takeAnswer = usePlanAnswer();
  const preview = useServerWrite('preview', { send: sendPreview });
  const save = useServerWrite('fibre', { send: sendSave, onAnswer: takeAnswer });
  // The choices that are being saved. They stay on the screen until it has been refreshed.
  const [sent, setSent] = useState<PopDraft>();

  function write(action: 'preview' | 'save', input: PopSaveInput) {
    const path = joinPaths(popWorkspacePath(place), apiPath`/${action}`);
    const search = searchAnswer(popWorkspaceQuery(place), (now) => readSaved(now, cable, kept));
    return serverWrite<PopSaveInput>('POST', path, input, action === 'preview' ? 'repeatable' : search, {
      versionOf: planPathOf({ kind: 'Pop', projectId, planId: input.planId ?? 'new' }),
      readVersion: readSavedVersion,
    });
  }

  function listFreed({ popSelection: { activeTubeIds } }: PopSaveInput) {
    return popCable.tubes.filter(({ id }) => popCable.reserved.has(id) && activeTubeIds.includes(id));
  }

  async function sendPreview(asked: ServerWrite, post: Post): Promise<unknown> {
    const input = PopSaveInput.parse(asked.body);
    if (listFreed(input).length === 0) return post(asked);
    const { options } = await cache.fetchQuery({ ...evsOptionsQuery(place, kept), staleTime: 0 });
    return placeTubes(options, input, popCable);
  }

  /**
   * Releases the reserves of the selected tubes first, since the server only places free tubes. Then saves each
   * tube at the position that the user has seen.
   */
  async function sendSave(asked: ServerWrite, post: Post): Promise<unknown> {
    const input = PopSaveInput.parse(asked.body);
    const { planId, version } = input;
    const freed = listFreed(input);
    if (planId === null || version === null || freed.length === 0) return post(asked);
    let current = version;
    try {
      await releaseReserves(cache, post, { kind: 'Pop', projectId, planId, version }, freed, (next) => {
        current = next;
      });
      const evsChoices = kept.preview?.items.map(({ group: _, ...choice }) => choice) ?? [];
      const shown = { ...input, version: current, evsChoices };
      const { token } = readAnswer(PlacementPreview, await post(write('preview', shown)));
      return await post(write('save', { ...shown, ...(token && { evsToken: token }) }));
    } catch (failure) {
      // Releasing reserves has given the plan a new version. The choices must be based on it from now on.
      if (current !== version) await takeAnswer({ version: current }, asked);
      throw failure;
    }
  }

  return {
    draft: sent ?? kept,
    setDraft,
    hasChoices,
    isSaving: save.isPending,
    isSaved: save.isSuccess && !hasChoices && listOpenTubes(popCable).length === 0,
    isReviewing: preview.isPending,
    canSave: !preview.isPending && !preview.error,
    failure: save.error ?? preview.error,

    review(overrides = kept.overrides) {
      save.reset();
      preview.mutate(write('preview', makeSaveInput({ ...kept, overrides }, cable, popCable, plan)), {
        onSuccess(answer) {
          const placed = readAnswer(PlacementPreview, answer);
          // If the user has changed something in the meantime, the placement no longer matches the choices.
          setDraft((current) =>
            current === kept ? { ...current, step: 3, overrides, preview: placed } : current,
          );
        },
      });
    },
    savePlan() {
      setSent(kept);
      // The next save gets a new id. Only if the answer to this save is lost, a retry reuses this save's id.
      const requestId = crypto.randomUUID();
      setDraft((current) => ({ ...current, requestId, sent: kept.preview?.items ?? [] }));
      save.mutate(write('save', makeSaveInput(kept, cable, popCable, plan)), {
        // The first save creates the plan.
        isCreation: !plan,
        onStored(answer) {
          // The workspace has been refetched by now.
          const now = cache.getQueryData<PopWorkspace>(popWorkspaceQuery(place).queryKey);
          const version = tryAnswer(WorkspaceSaved, answer).data?.version ?? now?.plan?.version ?? null;
          let left = kept;
          setDraft((current) => {
            left = removeSaved(current, kept, version);
            return left;
          });
          if (left.planVersion === undefined) release();
        },
        onSettled: () => setSent(undefined),
      });
    },
    async goOnWithChoices() {
      const fresh = await refresh();
      if (!fresh) return;
      preview.reset();
      save.reset();
      setDraft((current) => rebasePopDraft(current, fresh.plan));
    },
  };
}

/** Returns a substitute for a lost answer, or undefined if the plan doesn't contain everything that was sent. */
function readSaved(
  workspace: PopWorkspace,
  cable: PlanningCable,
  { preview }: PopDraft,
): WorkspaceSaved | undefined {
  const { plan } = workspace;
  const isSaved = preview && isStored(preview, readPopCable(cable, workspace));
  return plan && isSaved ? { version: plan.version } : undefined;
}
