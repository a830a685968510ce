import type {
  NumberedEvsPosition,
  PlanningCable,
  PlanningTube,
  PopWorkspace,
} from '../../core/contracts/networkPlanning.ts';

/** What the plan of a POP does with the tubes of one cable. */
export interface PopCable {
  /** By rising number. */
  readonly tubes: readonly PlanningTube[];
  /** The position of each tube that has one, by its id. */
  readonly placed: ReadonlyMap<string, string>;
  readonly reserved: ReadonlySet<string>;
  /** Tubes that can be placed. */
  readonly selectable: ReadonlySet<string>;
  /** Those that could be placed if they weren't in reserve. */
  readonly spare: ReadonlySet<string>;
  /** Splice units take tubes of twelve fibres, numbered without a gap. */
  readonly isStandard: boolean;
  /** The cabinet at its other end hasn't said yet which tubes it uses. */
  readonly needsKvzPlan: boolean;
  /** Positions that hold a tube of any cable. */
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
    needsKvzPlan: cable.kvzId !== null && !cable.kvzPlanConfigured,
    taken: new Set(assignments.map(readPosition)),
  };
}

/** Empty where a part of it is missing. */
function readPosition({ evs, cassette, position }: PopWorkspace['assignments'][number]): string {
  if (!evs || !cassette || !position) return '';
  return keyOfSlot({ evsNumber: evs.number, cassetteNumber: cassette.number, code: position.code });
}

function hasStandardTubes({ rezizCount, fibersPerTube }: PlanningCable, tubes: readonly PlanningTube[]) {
  return (
    Boolean(rezizCount) &&
    fibersPerTube === 12 &&
    tubes.length * 12 === rezizCount &&
    tubes.every((tube, index) => tube.number === index + 1 && tube.rezizCount === 12)
  );
}

function isUsedByKvz({ kvzId, kvzPlanConfigured, kvzActiveGroups }: PlanningCable, number: number): boolean {
  return kvzId === null || (kvzPlanConfigured && kvzActiveGroups.includes(number));
}

/** The tubes that the plan neither places nor keeps in reserve. */
export function listOpenTubes({ tubes, placed, reserved }: PopCable): readonly PlanningTube[] {
  return tubes.filter(({ id }) => !placed.has(id) && !reserved.has(id));
}

/** The name of its text. */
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
