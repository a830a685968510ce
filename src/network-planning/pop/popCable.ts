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
  readonly placed: ReadonlySet<string>;
  readonly reserved: ReadonlySet<string>;
  /** Tubes that can be placed. */
  readonly selectable: ReadonlySet<string>;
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
  const placed = new Set(
    assignments
      .filter(({ sourceTube }) => sourceTube.connectionId === cable.id)
      .map(({ sourceTubeId }) => sourceTubeId),
  );
  const reserved = new Set(reserves.map(({ tubeId }) => tubeId));
  const isStandard = hasStandardTubes(cable, tubes);
  const isSelectable = ({ id, number }: PlanningTube) =>
    !placed.has(id) && !reserved.has(id) && isUsedByKvz(cable, number);
  return {
    tubes,
    placed,
    reserved,
    selectable: new Set(isStandard ? tubes.filter(isSelectable).map(({ id }) => id) : []),
    isStandard,
    needsKvzPlan: cable.kvzId !== null && !cable.kvzPlanConfigured,
    taken: new Set(
      assignments.flatMap(({ evs, cassette, position }) =>
        evs && cassette && position
          ? [keyOfSlot({ evsNumber: evs.number, cassetteNumber: cassette.number, code: position.code })]
          : [],
      ),
    ),
  };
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
  if (cable.reserved.has(tubeId)) return 'bulkMuffe.states.reserve';
  if (!cable.isStandard) return 'bulkMuffe.states.unknown';
  if (!cable.selectable.has(tubeId)) return 'popCheckbox.cabinetReserve';
  return isActive ? 'bulkMuffe.states.selected' : 'bulkMuffe.states.free';
}

export function keyOfSlot({ evsNumber, cassetteNumber, code }: NumberedEvsPosition): string {
  return `${evsNumber}/${cassetteNumber}/${code}`;
}
