import { useLayoutEffect, useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchAnswer } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import {
  PlacementPreview,
  type PlanningCable,
  type PopSaveInput,
  type PopWorkspace,
  type WorkspaceSaved,
} from '../../core/contracts/networkPlanning.ts';
import { useDraftState } from '../../editing/forms/useDraftState.ts';
import { useMarkDraftDirty } from '../../editing/forms/useMarkDraftDirty.ts';
import { useRezizMutation } from '../../editing/writing/useRezizMutation.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { planPathOf } from '../../splice-plans/planKinds.ts';
import { popWorkspacePath, popWorkspaceQuery } from '../../splice-plans/popWorkspaceQuery.ts';
import { readSavedVersion } from '../versionToSend.ts';
import { listOpenTubes, type PopCable, readPopCable } from './popCable.ts';
import {
  makeSaveInput,
  type PopDraft,
  rebasePopDraft,
  reconcilePopDraft,
  restartPopDraft,
  startPopDraft,
} from './popDraft.ts';
import type { PopWorkspaceProps } from './popWorkspaceQueries.ts';

interface Input extends PopWorkspaceProps {
  readonly cable: PlanningCable;
  readonly popCable: PopCable;
}

/** The choices for one cable at a POP, kept in step with the plan, and the way from them to a saved placement. */
export function usePopPlacement({ place, workspace, refresh, cable, popCable }: Input) {
  const { projectId, popId } = place;
  const { plan } = workspace;
  const key = `pop-checkbox:${projectId}${popId}${cable.id}`;
  const [kept, setDraft] = useDraftState<PopDraft>(key, () => startPopDraft(popId));
  const hasChoices = kept.planVersion !== undefined;
  const release = useMarkDraftDirty(key, hasChoices);
  // Before anything is painted: nobody should see a choice that is no longer one.
  useLayoutEffect(() => setDraft((current) => reconcilePopDraft(current, popCable)), [setDraft, popCable]);

  const preview = useServerWrite('preview');
  const save = useRezizMutation();
  // What is being saved stays in sight until the screen is fresh.
  const [sent, setSent] = useState<PopDraft>();

  function write(action: 'preview' | 'save', draft: PopDraft) {
    const path = joinPaths(popWorkspacePath(place), apiPath`/${action}`);
    const input = makeSaveInput(draft, cable, popCable, plan);
    const search = searchAnswer(popWorkspaceQuery(place), (now) => readSaved(now, cable, input));
    return serverWrite<PopSaveInput>('POST', path, input, action === 'preview' ? 'repeatable' : search, {
      versionOf: planPathOf({ kind: 'Pop', projectId, planId: input.planId ?? 'new' }),
      readVersion: readSavedVersion,
    });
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

    /** Has the server place the tubes; positions chosen by hand hold. */
    review(overrides = kept.overrides) {
      save.reset();
      preview.mutate(write('preview', { ...kept, overrides }), {
        onSuccess(answer) {
          const placed = PlacementPreview.parse(answer);
          // Whatever was changed meanwhile, the server hasn't placed that.
          setDraft((current) =>
            current === kept ? { ...current, step: 3, overrides, preview: placed } : current,
          );
        },
      });
    },
    savePlan() {
      setSent(kept);
      save.mutate(write('save', kept), {
        // The first one creates the plan.
        isCreation: !plan,
        // Every tube of the cable has its place by then, or stays in reserve: no choice is left, however late it turns out.
        onStored() {
          setDraft(restartPopDraft);
          release();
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

/** What the save would have answered, once every tube of the cable has its place or stays in reserve. */
function readSaved(
  workspace: PopWorkspace,
  cable: PlanningCable,
  { popSelection }: PopSaveInput,
): WorkspaceSaved | undefined {
  const { plan, assignments } = workspace;
  const placedIds = new Set(assignments.map(({ sourceTubeId }) => sourceTubeId));
  const isSaved =
    listOpenTubes(readPopCable(cable, workspace)).length === 0 &&
    popSelection.activeTubeIds.every((id) => placedIds.has(id));
  return plan && isSaved ? { version: plan.version } : undefined;
}
