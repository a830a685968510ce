import { FIBERS_PER_TUBE } from '../../core/contracts/cables.ts';
import type {
  NumberedEvsPosition,
  PlanningCable,
  PlanningTube,
  PopWorkspace,
} from '../../core/contracts/networkPlanning.ts';

/** How the plan of a POP uses the tubes of one cable. */
export interface PopCable {
  /** Sorted by number. */
  readonly tubes: readonly PlanningTube[];
  /** The position of each placed tube, by the tube's id. */
  readonly placed: ReadonlyMap<string, string>;
  readonly reserved: ReadonlySet<string>;
  /** Ids of the tubes that can be placed. */
  readonly selectable: ReadonlySet<string>;
  /** Ids of the tubes that could be placed if they weren't in reserve. */
  readonly spare: ReadonlySet<string>;
  /** Whether splice units can take the tubes: each has twelve fibres, and their numbers have no gaps. */
  readonly isStandard: boolean;
  /** Positions that are occupied by a tube of any cable. */
  readonly taken: ReadonlySet<string>;
}

export function readPopCable(
  cable: PlanningCable,
  { tubes: allTubes, assignments, reserves }: Pick<PopWorkspace, 'tubes' | 'assignments' | 'reserves'>,
): PopCable {
  const tubes = allTubes
    .filter(({ connectionId }) => connectionId === cable.id)
    .sort((a, b) => a.number - b.number);
  const ownAssignments = assignments.filter(({ sourceTube }) => sourceTube.connectionId === cable.id);
  const placed = new Map(ownAssignments.map((splice) => [splice.sourceTubeId, readPosition(splice)]));
  const reserved = new Set(reserves.map(({ tubeId }) => tubeId));
  const isStandard = hasStandardTubes(cable, tubes);
  const usable = tubes
    .filter(({ id, number }) => isStandard && !placed.has(id) && isUsedByKvz(cable, number))
    .map(({ id }) => id);
  return {
    tubes,
    placed,
    reserved,
    selectable: new Set(usable.filter((id) => !reserved.has(id))),
    spare: new Set(usable.filter((id) => reserved.has(id))),
    isStandard,
    taken: new Set(assignments.map(readPosition)),
  };
}

/** Returns an empty string if a part of the position is missing. */
function readPosition({ evs, cassette, position }: PopWorkspace['assignments'][number]): string {
  if (!evs || !cassette || !position) return '';
  return keyOfSlot({ evsNumber: evs.number, cassetteNumber: cassette.number, code: position.code });
}

function hasStandardTubes({ rezizCount, fibersPerTube }: PlanningCable, tubes: readonly PlanningTube[]) {
  return (
    Boolean(rezizCount) &&
    fibersPerTube === FIBERS_PER_TUBE &&
    tubes.length * FIBERS_PER_TUBE === rezizCount &&
    tubes.every((tube, index) => tube.number === index + 1 && tube.rezizCount === FIBERS_PER_TUBE)
  );
}

function isUsedByKvz({ kvzId, kvzPlanConfigured, kvzActiveGroups }: PlanningCable, number: number): boolean {
  return kvzId === null || (kvzPlanConfigured && kvzActiveGroups.includes(number));
}

/** Returns the tubes that the plan neither places nor keeps in reserve. */
export function listOpenTubes({ tubes, placed, reserved }: PopCable): readonly PlanningTube[] {
  return tubes.filter(({ id }) => !placed.has(id) && !reserved.has(id));
}

/** Returns the text key for the state of a tube. */
export function describeTube(cable: PopCable, tubeId: string, isActive: boolean) {
  if (cable.placed.has(tubeId)) return 'bulkMuffe.states.assigned';
  if (cable.reserved.has(tubeId)) return `bulkMuffe.states.${isActive ? 'selected' : 'reserve'}` as const;
  if (!cable.isStandard) return 'bulkMuffe.states.unknown';
  if (!cable.selectable.has(tubeId)) return 'popCheckbox.cabinetReserve';
  return isActive ? 'bulkMuffe.states.selected' : 'bulkMuffe.states.free';
}

export function keyOfSlot({ evsNumber, cassetteNumber, code }: NumberedEvsPosition): string {
  return `${evsNumber}/${cassetteNumber}/${code}`;
}
