/*
 * Saves the pairs and reserves chosen for a Muffe as one unit through allOrNothing. The draft is
 * opened first, then its cables get roles derived from the pairs, and finally the tubes are
 * allocated. The callback's own project parameter hides the outer one, so every step works on the
 * object that allOrNothing supplies.
 */
import type { MuffeSaveInput } from '../../src/core/contracts/networkPlanning.ts';
import type { Change } from '../Change.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { allOrNothing } from './allOrNothing.ts';
import { allocateTubes, includeOwnerCables, openWorkspaceDraft } from './changeWorkspacePlan.ts';

/** Adds splices and reserves to the draft of a Muffe. Creates the draft if there is none. */
export function saveMuffePlan(
  project: ProjectRecord,
  muffeId: string,
  change: Change,
  { pairs, reserveTubeIds, planId, version }: MuffeSaveInput,
): PlanRecord {
  return allOrNothing(project, (project) => {
    const owner = { ownerKind: 'Muffe', ownerId: muffeId } as const;
    const draft = openWorkspaceDraft(project, change, owner, { planId, version });
    const cableOf = (tubeId: string) => project.tubes.get(tubeId)?.cableId ?? '';
    const roles = pairs.flatMap(({ sourceTubeId, targetTubeId }) => [
      [cableOf(sourceTubeId), 'INCOMING'] as const,
      [cableOf(targetTubeId), 'OUTGOING'] as const,
    ]);
    // A later entry wins in the Map. With pairs K1 to K2 and K2 to K3, K2 is listed as OUTGOING,
    // then INCOMING, and ends up INCOMING.
    includeOwnerCables(project, draft, change, new Map(roles));
    allocateTubes(project, draft, change, { places: pairs, reserveTubeIds });
    return draft;
  });
}
