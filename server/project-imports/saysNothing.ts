import { toSearchText } from '../../src/core/display/toSearchText.ts';
import type { AnyColumn, SheetName } from '../records/sheets.ts';
import { helpWith } from './columnHelp.ts';

/** Columns in which an empty cell has a meaning, so that "?" doesn't count as empty. */
const decided: readonly AnyColumn[] = ['ReviewStatus', 'ReserveStatus', 'PhysicalType'];

/**
 * Whether a cell contains only what authors write instead of leaving it empty: dashes, or "?" for an unknown value.
 */
export function saysNothing(sheet: SheetName, column: AnyColumn, text: string): boolean {
  // A quick check first, since most texts begin with a letter or a digit. Notes stay as they were written.
  if (/^[\p{L}\d]/u.test(text) || helpWith(sheet, column).isLong) return false;
  const mark = toSearchText(text).trim();
  return /^-[- ]*$/.test(mark) || (/^\?+$/.test(mark) && !decided.includes(column));
}
