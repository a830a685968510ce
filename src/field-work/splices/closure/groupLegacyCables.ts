import type { PackageCable } from '../../../core/contracts/offlinePackage.ts';
import type { WorkAssignment } from '../../../core/contracts/work.ts';
import { cleanLabel } from '../../../core/display/cleanLabel.ts';
import { groupBy } from '../../../core/display/groupBy.ts';
import { naturalCompare } from '../../../core/display/naturalCompare.ts';
import { toNumber } from '../../../core/display/toNumber.ts';
import {
  comparePositions,
  compareValues,
  earliestRowPosition,
  labelOrderIndex,
  sortSpliceRows,
} from './spliceOrder.ts';

export interface LegacyCable {
  readonly cable: PackageCable;
  /** The splices that start or end on the cable. */
  readonly assignments: readonly WorkAssignment[];
}

/**
 * The cable under which a splice is listed: the one that leads to a cabinet, or else the one on which the splice
 * ends.
 */
export function directionCableOf(
  { sourceCableId, targetCableId }: WorkAssignment,
  cables: readonly PackageCable[],
): string | undefined {
  const leadsToKvz = (id: string | null | undefined) =>
    cables.some((cable) => cable.id === id && cable.kvzId);
  const toKvz = [targetCableId, sourceCableId].find(leadsToKvz);
  return toKvz ?? targetCableId ?? sourceCableId ?? undefined;
}

/** The cables of a closure in the order of its incoming tubes. Cables to the same cabinet are grouped. */
export function groupLegacyCables(
  assignments: readonly WorkAssignment[],
  cables: readonly PackageCable[],
): [groupId: string, cables: LegacyCable[]][] {
  const sources = new Set(assignments.map(({ sourceCableId }) => sourceCableId));
  const labelled = cables.map((cable) => ({ id: cable.id, label: cleanLabel(cable.label, ''), cable }));
  const order = labelOrderIndex(labelled.filter(({ id }) => sources.has(id)));
  const rows = assignments.map((assignment) => ({
    id: assignment.id,
    sourceCableId: assignment.sourceCableId ?? undefined,
    sourceTubeNumber: toNumber(assignment.sourceTube),
    targetTubeNumber: toNumber(assignment.targetTube),
    assignment,
  }));
  const sorted = sortSpliceRows(rows, order);
  const sortedCables = labelled
    .map(({ id, label, cable }) => {
      const index = order.get(id);
      const targeting = sorted.filter(({ assignment }) => assignment.targetCableId === id);
      return {
        id,
        label,
        cable,
        position: index === undefined ? earliestRowPosition(targeting, order) : { cable: index, tube: 0 },
        assignments: sorted
          .filter(({ assignment }) => [assignment.sourceCableId, assignment.targetCableId].includes(id))
          .map(({ assignment }) => assignment),
      };
    })
    .sort(
      (a, b) =>
        comparePositions(a.position, b.position) ||
        naturalCompare(a.label, b.label) ||
        compareValues(a.id, b.id),
    );
  return [
    ...groupBy(sortedCables, ({ cable }) =>
      cable.kvzId && !sources.has(cable.id) ? `kvz:${cable.kvzId}` : `cable:${cable.id}`,
    ),
  ];
}
