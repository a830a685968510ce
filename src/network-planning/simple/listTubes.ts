import type { MuffeWorkspace, PlanningTube, PopWorkspace } from '../../core/contracts/networkPlanning.ts';
import { isTubeInUse } from '../../splice-plans/isTubeInUse.ts';

/** A tube of a cable with what the plan does with it. */
export interface PlannedTube extends PlanningTube {
  readonly use: 'UNASSIGNED' | 'SPLICE' | 'RESERVE';
}

export function listTubes(workspace: MuffeWorkspace | PopWorkspace, cableId: string): readonly PlannedTube[] {
  const { tubes, reserves, assignments } = workspace;
  const reservedIds = new Set(reserves.map(({ tubeId }) => tubeId));
  const findUse = ({ id }: PlanningTube) => {
    if (!isTubeInUse(workspace, assignments, id)) return 'UNASSIGNED';
    return reservedIds.has(id) ? 'RESERVE' : 'SPLICE';
  };
  return tubes
    .filter(({ connectionId }) => connectionId === cableId)
    .map((tube): PlannedTube => ({ ...tube, use: findUse(tube) }))
    .sort((a, b) => a.number - b.number);
}

/** Of twelve fibres, and neither spliced nor in reserve. */
export function isOpen({ use, rezizCount }: PlannedTube): boolean {
  return use === 'UNASSIGNED' && rezizCount === 12;
}
