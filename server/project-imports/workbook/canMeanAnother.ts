import { isOneEditApart } from './isOneEditApart.ts';
import { toPlainId } from './toPlainId.ts';

/** Whether "KVz-1" may as well mean "KVz-10" as "KVz-01": no other cell of its column leaves the zeros out. */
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
