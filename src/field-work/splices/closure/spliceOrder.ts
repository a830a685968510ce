import { compareNumbers, naturalCompare } from '../../../core/display/naturalCompare.ts';

/** The members of a splice by which splices are sorted. */
export interface OrderedRow {
  readonly id: string;
  readonly sourceCableId?: string;
  readonly sourceTubeNumber?: number;
  readonly targetTubeNumber?: number;
}

/** The position of each incoming cable, by cable id. */
export type IncomingOrder = ReadonlyMap<string, number>;

/** The position of a splice in the order of the incoming tubes. */
export interface SplicePosition {
  readonly cable: number;
  readonly tube?: number;
}

/** Compares ids when everything else is equal. */
export function compareValues(a: string, b: string): -1 | 0 | 1 {
  if (a === b) return 0;
  return a < b ? -1 : 1;
}

/** An undefined position comes last. */
export function comparePositions(a: SplicePosition | undefined, b: SplicePosition | undefined): number {
  if (!a || !b) return Number(!a) - Number(!b);
  return a.cable - b.cable || compareNumbers(a.tube, b.tube);
}

export function sortByLabel<Labelled extends { readonly id: string; readonly label: string }>(
  items: readonly Labelled[],
): Labelled[] {
  return items.toSorted((a, b) => naturalCompare(a.label, b.label) || compareValues(a.id, b.id));
}

export function labelOrderIndex(
  items: readonly { readonly id: string; readonly label: string }[],
): IncomingOrder {
  return new Map(sortByLabel(items).map(({ id }, index) => [id, index]));
}

/** A cable without a position comes after all others. */
export function orderIndexOf(order: IncomingOrder, id: string | undefined): number {
  return (id === undefined ? undefined : order.get(id)) ?? Number.MAX_SAFE_INTEGER;
}

/** Sorts by incoming cable, then by tube: the order in which the tubes lie in the closure. */
export function sortSpliceRows<Row extends OrderedRow>(rows: readonly Row[], order: IncomingOrder): Row[] {
  return rows.toSorted(
    (a, b) =>
      orderIndexOf(order, a.sourceCableId) - orderIndexOf(order, b.sourceCableId) ||
      compareNumbers(a.sourceTubeNumber, b.sourceTubeNumber) ||
      compareNumbers(a.targetTubeNumber, b.targetTubeNumber) ||
      compareValues(a.id, b.id),
  );
}

/** Expects sorted rows. */
export function earliestRowPosition(
  [first]: readonly OrderedRow[],
  order: IncomingOrder,
): SplicePosition | undefined {
  return first && { cable: orderIndexOf(order, first.sourceCableId), tube: first.sourceTubeNumber };
}
