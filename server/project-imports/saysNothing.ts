import { toSearchText } from '../../src/core/display/toSearchText.ts';
import type { AnyColumn, SheetName } from '../records/sheets.ts';
import { helpWith } from './columnHelp.ts';

/** An empty cell decides something here, and "?" doesn't. */
const decided: readonly AnyColumn[] = ['ReviewStatus', 'ReserveStatus', 'PhysicalType'];

/** Whether a cell holds only what people write instead of leaving it empty: dashes, or "?" for what nobody knows. */
export function saysNothing(sheet: SheetName, column: AnyColumn, text: string): boolean {
  // Most begin with a letter or a digit, and a note stays as it was written.
  if (/^[\p{L}\d]/u.test(text) || helpWith(sheet, column).isLong) return false;
  const mark = toSearchText(text).trim();
  return /^-[- ]*$/.test(mark) || (/^\?+$/.test(mark) && !decided.includes(column));
}
