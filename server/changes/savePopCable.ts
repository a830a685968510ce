/*
 * Builds a function that plans one cable at a POP on whichever project it is given, and returns
 * both the preview and the changed draft. Nothing happens until that function is called. It opens
 * the draft, includes the POP's cables, checks the selection, sorts the tubes into active ones and
 * reserves, finds places for the active ones and allocates both groups.
 */
import type { PlacementPreview, PopSaveInput } from '../../src/core/contracts/networkPlanning.ts';
import type { Change } from '../Change.ts';
import { listTaken } from '../plans/listTaken.ts';
import { found, nextVersion, Refusal } from '../Refusal.ts';
import type { CableRecord } from '../records/network.ts';
import type { PlanRecord } from '../records/plans.ts';
import { allocateTubes, includeOwnerCables, openWorkspaceDraft } from './changeWorkspacePlan.ts';
import { createPlaces } from './createPlaces.ts';
import { placeTubes } from './placeTubes.ts';
import type { PreviewedWrite } from './previewOnCopy.ts';

/** Plans one cable at a POP: its active tubes are spliced onto the chosen EVS, all others become reserves. */
export function savePopCable(
  popId: string,
  change: Change,
  { popSelection, evsChoices, planId, version }: Omit<PopSaveInput, 'requestId' | 'evsToken'>,
): PreviewedWrite<Omit<PlacementPreview, 'token'>, PlanRecord> {
  return (project) => {
    const owner = { ownerKind: 'Pop', ownerId: found(project.pops.get(popId)).id } as const;
    const draft = openWorkspaceDraft(project, change, owner, { planId, version });
    includeOwnerCables(project, draft, change);
    const cable = found(project.cables.get(popSelection.connectionId));
    // This has to follow includeOwnerCables, because it refuses a cable that is not listed in the
    // draft.
    checkSelection(draft, cable, popSelection);

    const active = new Set(popSelection.activeTubeIds);
    const taken = new Set(listTaken(draft));
    const spliced = new Set(draft.assignments.map(({ sourceTubeId }) => sourceTubeId));
    // With tubes T1 to T4, T1 and T2 active, T2 already spliced and T3 already taken, only T4
    // becomes a new reserve and only T1 is placed.
    const reserveTubeIds = cable.tubeIds.filter((id) => !active.has(id) && !taken.has(id));
    // Active tubes are compared with splice sources only, not with everything taken, so a tube
    // that is merely a reserve in the draft still gets a place.
    const tubes = [...active].filter((id) => !spliced.has(id)).map((id) => found(project.tubes.get(id)));
    const byHand = new Map(evsChoices.map((choice) => [choice.sourceTubeId, choice]));
    // The comparator sorts by number, so 2 comes before 10, and toSorted leaves the input array as
    // it was.
    const evsNumbers = popSelection.evsNumbers.toSorted((a, b) => a - b);
    const items = placeTubes(project, popId, tubes, byHand, evsNumbers);
    const places = createPlaces(project, change, popId, items);
    allocateTubes(project, draft, change, { places, reserveTubeIds });
    return { preview: { items, reserveTubeIds }, result: draft };
  };
}

function checkSelection(
  draft: PlanRecord,
  cable: CableRecord,
  { cableVersion, activeTubeIds, confirmAllReserve }: PopSaveInput['popSelection'],
): void {
  nextVersion(cable.version, cableVersion);
  if (!draft.cables.some(({ cableId }) => cableId === cable.id)) throw new Refusal(409, 'CABLE_UNAVAILABLE');
  const ownTubes = new Set(cable.tubeIds);
  if (!activeTubeIds.every((id) => ownTubes.has(id))) throw new Refusal(409, 'INVALID_TUBE_MAPPING');
  // An empty selection would turn every free tube of the cable into a reserve, so it needs
  // explicit confirmation.
  if (activeTubeIds.length === 0 && !confirmAllReserve) throw new Refusal(409, 'CONFIRM_ALL_RESERVE');
}
