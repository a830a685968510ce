/*
 * Builds one panel for each EVS number of a POP from its splice assignments and planned reserves.
 * For each number, fillSlots goes through the default positions, puts the assignments where their
 * cassette and side say, and lets reserves take positions that stay empty. slotStatus then judges
 * each position, and the panel's totals are counted from these statuses.
 */
import { FIBERS_PER_TUBE } from '../../core/contracts/cables.ts';
import type { FieldPlan, PackageCable } from '../../core/contracts/offlinePackage.ts';
import type { WorkAssignment } from '../../core/contracts/work.ts';
import { nameMentionedCableBesideEnds } from '../../core/display/nameMentionedCable.ts';
import type { LatestFieldOperation } from '../../offline/queue/findLatestIn.ts';
import type { FindCableReach } from './createCableReach.ts';
import { defaultEvsSlots } from './defaultEvsSlots.ts';
import { isSpliced } from './describeNode.ts';
import type {
  EvsPanel,
  EvsSlot,
  EvsSlotAssignment,
  EvsSlotReserve,
  EvsSlotStatus,
  TopologyNode,
} from './TopologyModel.ts';

interface PopWork {
  readonly assignments: readonly WorkAssignment[];
  readonly reserves: FieldPlan['reserves'];
}

interface Network {
  readonly cables: readonly PackageCable[];
  readonly findReach: FindCableReach;
  readonly latest: LatestFieldOperation;
}

/** Describes how the positions of a POP's EVS are used. A POP without any EVS number gets an empty EVS 1. */
export function buildEvsPanels(pop: TopologyNode, work: PopWork, network: Network): EvsPanel[] {
  const numbers = pop.evsNumbers.length > 0 ? pop.evsNumbers : [1];
  return numbers.map((number) => {
    const slots = fillSlots(
      work.assignments.filter(({ evs }) => evs === number),
      work.reserves.filter(({ referenceEvsNumber }) => referenceEvsNumber === number),
      (assignment) => describeAssignment(assignment, pop.id, network),
      (reserve) => describeReserve(reserve, network),
    );
    // A position has exactly one status, so the four totals add up to the number of slots.
    const count = (wanted: EvsSlotStatus) => slots.filter(({ status }) => status === wanted).length;
    return {
      key: `${pop.id}:${number}`,
      number,
      popId: pop.id,
      popLabel: pop.label,
      slots,
      occupiedCount: count('OCCUPIED'),
      reserveCount: count('RESERVE'),
      freeCount: count('FREE'),
      conflictCount: count('CONFLICT'),
    };
  });
}

/** A plan gives reserves no position, so each is shown in the next position without a splice. */
function fillSlots(
  assignments: readonly WorkAssignment[],
  reserves: FieldPlan['reserves'],
  describeOne: (assignment: WorkAssignment) => EvsSlotAssignment,
  describeReserved: (reserve: FieldPlan['reserves'][number]) => EvsSlotReserve,
): EvsSlot[] {
  // One iterator serves all positions, so a reserve is handed out at most once. Take positions 1A,
  // 1B and 2A with a splice in 1B and two reserves: the first goes to 1A, the second to 2A.
  const waiting = reserves.values();
  return defaultEvsSlots().map((slot) => {
    const here = assignments
      .filter(({ cassette, position }) => cassette === slot.cassette && position === slot.side)
      .map(describeOne);
    // An occupied position must not call next, or it would use up a reserve without showing it.
    // Once all reserves are placed, next gives undefined and the position is free.
    const reserve = here.length === 0 ? waiting.next().value : undefined;
    // For completed, the length has to be checked too, since every returns true for an empty list.
    return {
      ...slot,
      status: slotStatus(here, reserve !== undefined),
      completed: here.length > 0 && here.every(({ completed }) => completed),
      assignments: here,
      reserves: reserve ? [describeReserved(reserve)] : [],
    };
  });
}

function slotStatus(assignments: readonly EvsSlotAssignment[], isReserved: boolean): EvsSlotStatus {
  // A fibre count of 0 is taken as a full tube.
  const fibers = assignments.reduce((sum, assignment) => sum + (assignment.fibers || FIBERS_PER_TUBE), 0);
  // Two assignments conflict even if their fibres would fit together, such as 4 and 4. The sum
  // decides for a single assignment that is larger than a tube.
  if (assignments.length > 1 || fibers > FIBERS_PER_TUBE) return 'CONFLICT';
  if (assignments.length === 1) return 'OCCUPIED';
  return isReserved ? 'RESERVE' : 'FREE';
}

function describeAssignment(
  assignment: WorkAssignment,
  popId: string,
  { cables, findReach, latest }: Network,
): EvsSlotAssignment {
  const { id, sourceCableId: cableId = null, sourceCable, sourceTube, fibers } = assignment;
  // findReach supplies relatedNodeIds and relatedLabels. A missing tube number becomes 0, and a
  // missing fibre count becomes a full tube.
  return {
    id,
    cableId,
    cableLabel: nameMentionedCableBesideEnds({ id: cableId, label: sourceCable }, cables),
    sourceTube: sourceTube ?? 0,
    fibers: fibers ?? FIBERS_PER_TUBE,
    completed: isSpliced(assignment, latest),
    ...findReach(cableId, popId),
  };
}

function describeReserve(
  { connectionId = null, number, note = null }: FieldPlan['reserves'][number],
  { cables }: Network,
): EvsSlotReserve {
  // A reserve brings no cable label, so the cable is named from its id alone. As with assignments,
  // a missing tube number becomes 0.
  return {
    cableId: connectionId,
    cableLabel: nameMentionedCableBesideEnds({ id: connectionId }, cables),
    tubeNumber: number ?? 0,
    note,
  };
}
