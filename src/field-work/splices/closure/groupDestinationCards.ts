import { groupBy } from '../../../core/display/groupBy.ts';
import { naturalCompare } from '../../../core/display/naturalCompare.ts';
import {
  comparePositions,
  compareValues,
  earliestRowPosition,
  type IncomingOrder,
  type OrderedRow,
} from './spliceOrder.ts';

/** An outgoing cable with the splices that end on it. */
export interface OutgoingEntry {
  readonly cableId: string;
  /** The cabinet that the cable leads to. */
  readonly kvzKey?: string;
  readonly label: string;
  readonly rows: readonly OrderedRow[];
}

/**
 * Puts all cables to the same cabinet on one card, and every other cable on its own. The cards follow the order of
 * the incoming tubes. Cables without splices come last.
 */
export function groupDestinationCards<Entry extends OutgoingEntry>(
  entries: readonly Entry[],
  order: IncomingOrder,
): [cardId: string, entries: Entry[]][] {
  const sorted = entries.toSorted(
    (a, b) =>
      comparePositions(earliestRowPosition(a.rows, order), earliestRowPosition(b.rows, order)) ||
      naturalCompare(a.label, b.label) ||
      compareValues(cardIdOf(a), cardIdOf(b)) ||
      compareValues(a.cableId, b.cableId),
  );
  // `groupBy` keeps the order, so each card takes the position of its first cable.
  return [...groupBy(sorted, cardIdOf)];
}

function cardIdOf({ cableId, kvzKey }: OutgoingEntry): string {
  return kvzKey ? `kvz:${kvzKey}` : `cable:${cableId}`;
}
