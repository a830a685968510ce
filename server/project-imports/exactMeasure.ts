import type { AnyColumn } from '../records/sheets.ts';

const measures: readonly AnyColumn[] = ['DesignLengthMeters', 'MicroductDiameterMm'];

/**
 * Marks the comma of a measure as a decimal one by appending a zero: "412,375" could also mean thousands,
 * "412,3750" can't. Used for numbers in the workbook and for values that the user types.
 */
export function keepExact(column: AnyColumn | undefined, text: string): string {
  return isMeasure(column) ? text.replace(/^(\d{1,3},\d{3})(?=\s*m{0,2}$)/, '$10') : text;
}

/** Returns a measure as it was entered, without the appended zero. */
export function showExact(column: AnyColumn | undefined, kept: string): string {
  return isMeasure(column) ? kept.replace(/^(\d{1,3},\d{3})0(?=\s*m{0,2}$)/, '$1') : kept;
}

function isMeasure(column: AnyColumn | undefined): boolean {
  return column !== undefined && measures.includes(column);
}
