import { FIBERS_PER_TUBE } from '../../core/contracts/cables.ts';
import type { MuffeWorkspace, PlanningTube, PopWorkspace } from '../../core/contracts/networkPlanning.ts';
import { groupBy } from '../../core/display/groupBy.ts';
import { isTubeInUse } from '../../splice-plans/isTubeInUse.ts';

/** A tube of a cable, and how the plan uses it. */
export interface PlannedTube extends PlanningTube {
  readonly use: 'UNASSIGNED' | 'SPLICE' | 'RESERVE';
  /** Whether the cabinet at the other end doesn't use the tube. */
  readonly isKept: boolean;
}

/** The tubes of each cable by the cable's id, sorted by number. */
export type TubesByCable = ReadonlyMap<string, readonly PlannedTube[]>;

export function listTubes(workspace: MuffeWorkspace | PopWorkspace): TubesByCable {
  const { cables, tubes, reserves, assignments } = workspace;
  const cablesById = new Map(cables.map((cable) => [cable.id, cable]));
  const reservedIds = new Set(reserves.map(({ tubeId }) => tubeId));
  const findUse = (id: string) => {
    if (reservedIds.has(id)) return 'RESERVE';
    return isTubeInUse({ reserves: [] }, assignments, id) ? 'SPLICE' : 'UNASSIGNED';
  };
  const planned = tubes.map((tube): PlannedTube => {
    const cable = cablesById.get(tube.connectionId);
    const isKept = cable?.kvzPlanConfigured === true && !cable.kvzActiveGroups.includes(tube.number);
    return { ...tube, use: findUse(tube.id), isKept };
  });
  return groupBy(
    planned.sort((a, b) => a.number - b.number),
    ({ connectionId }) => connectionId,
  );
}

/** Whether the tube is free for a splice of twelve fibres. */
export function isOpen({ use, isKept, rezizCount }: PlannedTube): boolean {
  return use === 'UNASSIGNED' && !isKept && rezizCount === FIBERS_PER_TUBE;
}
