import type { MuffeWorkspace, PopWorkspace } from '../core/contracts/networkPlanning.ts';
import { nameTube } from '../core/display/nameTube.ts';
import type { PlanDraft } from '../editing/writing/planDrafts.ts';
import { translate } from '../translations/translate.ts';
import { listTakenTubes } from './listTakenTubes.ts';
import { describeCable } from './namePlanningCable.ts';
import { readPopCable } from './pop/popCable.ts';
import { type PopDraft, reconcilePopDraft } from './pop/popDraft.ts';
import type { HkDraft } from './splices/BulkHkMapping.tsx';
import { indexTubes } from './splices/indexWorkspace.ts';
import { findTrunkTube } from './splices/muffeMapping.ts';
import type { MuffePlanDraft } from './splices/muffePlanDraft.ts';

type Workspace = MuffeWorkspace | PopWorkspace;

/** Returns a line for each selection in the user's drafts for a closure or POP that its plan doesn't contain. */
export function listUnsavedChoices(
  drafts: readonly PlanDraft[],
  ownerId: string,
  workspace: Workspace,
): readonly string[] {
  const { cables } = workspace;
  const tubes = indexTubes(workspace);
  const splices: readonly { readonly sourceTubeId: string; readonly targetTubeId?: string }[] =
    workspace.assignments;
  const reserved = new Set(workspace.reserves.map(({ tubeId }) => tubeId));
  const taken = listTakenTubes(workspace);

  function name(tubeId: string | undefined): string {
    const tube = tubes.byId.get(tubeId ?? '');
    const cable = cables.find(({ id }) => id === tube?.connectionId);
    if (!tube || !cable) return translate('planningFlow.missingCable');
    return `${describeCable(cable, ownerId, cables).name} · ${nameTube(tube.number, cable)}`;
  }

  function listPairs({ mapping }: MuffePlanDraft) {
    return Object.entries(mapping).flatMap(([feederTubeId, choice]) => {
      const trunkTubeId = findTrunkTube(tubes, choice)?.id;
      const isSaved = splices.some(
        ({ sourceTubeId, targetTubeId }) => sourceTubeId === trunkTubeId && targetTubeId === feederTubeId,
      );
      return isSaved ? [] : `${name(trunkTubeId)} → ${name(feederTubeId)}`;
    });
  }

  function listPlacements(draft: PopDraft) {
    const cable = cables.find(({ id }) => id === tubes.byId.get(draft.active[0] ?? '')?.connectionId);
    if (!cable) return [];
    const popCable = readPopCable(cable, workspace);
    return reconcilePopDraft(draft, popCable).active.flatMap((tubeId) => {
      const slot = draft.preview?.items.find(({ sourceTubeId }) => sourceTubeId === tubeId);
      if (slot) return `${name(tubeId)} → EVS ${slot.evsNumber} / ${slot.cassetteNumber} / ${slot.code}`;
      return popCable.placed.has(tubeId) ? [] : name(tubeId);
    });
  }

  // Guided planning keeps no other drafts for a plan.
  return (drafts as readonly (MuffePlanDraft | HkDraft | PopDraft)[]).flatMap((draft) => {
    if ('active' in draft) return listPlacements(draft);
    // If the plan splices or reserves a tube that was only selected, nothing is missing.
    if ('selected' in draft) {
      return [...draft.selected].filter((id) => tubes.byId.has(id) && !taken.has(id)).map(name);
    }
    const reserves = draft.reserves.filter((id) => !reserved.has(id));
    return [
      ...listPairs(draft),
      ...reserves.map((id) => `${name(id)} → ${translate('manualPlanning.states.RESERVE')}`),
    ];
  });
}
