import { nameTube } from '../../../core/display/nameTube.ts';
import type { EvsSlot, EvsSlotAssignment, EvsSlotReserve } from '../TopologyModel.ts';

/** For example "Pos A (1–12)". */
export function nameSlot({ side, rezizStart, rezizEnd }: EvsSlot): string {
  return `Pos ${side} (${rezizStart}–${rezizEnd})`;
}

/** Lists everything at a position in one line. Returns an empty string for a free position. */
export function summarizeSlot({ assignments, reserves }: EvsSlot): string {
  return [
    ...assignments.map((assignment) => {
      const related = assignment.relatedLabels.slice(0, 3).join(', ');
      return `${nameSource(assignment)}${related && ` (${related})`}`;
    }),
    ...reserves.map((reserve) => `RESERVE · ${nameReserve(reserve)}`),
  ].join(' | ');
}

/** Returns the short text inside the button of a position, or undefined for a free position. */
export function nameSlotContent({ assignments, reserves }: EvsSlot): string | undefined {
  const [first, ...others] = assignments;
  if (first) return `${nameSource(first)}${others.length > 0 ? ` (+${others.length})` : ''}`;
  return reserves[0] && nameReserve(reserves[0]);
}

/** Returns a line for each splice at a position, or for its reserve if it has no splices. */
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
