import { nameTube } from '../../../core/display/nameTube.ts';
import type { EvsSlot, EvsSlotAssignment, EvsSlotReserve } from '../TopologyModel.ts';

/** "Pos A (1–12)" */
export function nameSlot({ side, rezizStart, rezizEnd }: EvsSlot): string {
  return `Pos ${side} (${rezizStart}–${rezizEnd})`;
}

/** All that a position is taken by, in one line; nothing for an empty one. */
export function summarizeSlot({ assignments, reserves }: EvsSlot): string {
  return [
    ...assignments.map((assignment) => {
      const related = assignment.relatedLabels.slice(0, 3).join(', ');
      return `${nameSource(assignment)}${related && ` (${related})`}`;
    }),
    ...reserves.map((reserve) => `RESERVE · ${nameReserve(reserve)}`),
  ].join(' | ');
}

/** What stands in the position's own little room; nothing for an empty one. */
export function nameSlotContent({ assignments, reserves }: EvsSlot): string | undefined {
  const [first, ...others] = assignments;
  if (first) return `${nameSource(first)}${others.length > 0 ? ` (+${others.length})` : ''}`;
  return reserves[0] && nameReserve(reserves[0]);
}

/** A line for each thing that a position is taken by. */
export function listSlotContent({ assignments, reserves }: EvsSlot): readonly string[] {
  if (assignments.length === 0) {
    return reserves.map(
      (reserve) => `RESERVE: ${nameReserve(reserve)}${reserve.note ? ` (${reserve.note})` : ''}`,
    );
  }
  return assignments.map((assignment) => {
    const related = assignment.relatedLabels.slice(0, 4).join(', ');
    return `${nameSource(assignment)} (${assignment.fibers}F)${related && ` → ${related}`}`;
  });
}

function nameSource(assignment: EvsSlotAssignment): string {
  return `${assignment.cableLabel} · ${nameTube(assignment.sourceTube, undefined, 'source')}`;
}

function nameReserve(reserve: EvsSlotReserve): string {
  return `${reserve.cableLabel} · ${nameTube(reserve.tubeNumber, undefined, 'source')}`;
}
