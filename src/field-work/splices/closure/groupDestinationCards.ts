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
  /** The cabinet that it leads to. */
  readonly kvzKey?: string;
  readonly label: string;
  readonly rows: readonly OrderedRow[];
}

/**
 * Puts all cables to one cabinet onto one card, and every other cable onto its own. Whatever the first incoming tube leads
 * to comes first, and what has no splices last.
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
  // A card stands where its first cable does.
  return [...groupBy(sorted, cardIdOf)];
}

function cardIdOf({ cableId, kvzKey }: OutgoingEntry): string {
  return kvzKey ? `kvz:${kvzKey}` : `cable:${cableId}`;
}
