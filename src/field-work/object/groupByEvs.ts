import type { WorkAssignment } from '../../core/contracts/work.ts';

/** Groups the splices that end on an EVS by its number, ascending. */
export function groupByEvs(assignments: readonly WorkAssignment[]): [number, WorkAssignment[]][] {
  const groups = new Map<number, WorkAssignment[]>();
  for (const assignment of assignments) {
    const evs = assignment.evs ?? 0;
    if (evs > 0) groups.set(evs, [...(groups.get(evs) ?? []), assignment]);
  }
  return [...groups].sort(([a], [b]) => a - b);
}
