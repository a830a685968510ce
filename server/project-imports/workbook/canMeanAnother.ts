import { isOneEditApart } from './isOneEditApart.ts';
import { toPlainId } from './toPlainId.ts';

/**
 * Whether a misspelt id can also mean another record: "KVz-1" may stand for "KVz-01" or "KVz-10". The first is
 * certain if other cells of the column omit the zeros, too.
 */
export function canMeanAnother(
  written: string,
  meant: string,
  known: readonly string[],
  column: readonly string[],
): boolean {
  if (toDigits(written) === toDigits(meant)) return false;
  const isClose = (id: string) => id !== meant && isOneEditApart(id.toLowerCase(), written.toLowerCase());
  if (!known.some(isClose)) return false;
  const plainIds = new Set(known.map(toPlainId));
  return !column.some((id) => id !== written && !known.includes(id) && plainIds.has(toPlainId(id)));
}

function toDigits(id: string): string {
  return id.replace(/\D+/g, ' ').trim();
}
