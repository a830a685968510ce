import type { AnyColumn } from '../records/sheets.ts';

const measures: readonly AnyColumn[] = ['DesignLengthMeters', 'MicroductDiameterMm'];

/**
 * A measure whose comma is surely the decimal one, as it is kept: with one digit more, "412,375" can't be taken for
 * thousands. So it is where the workbook holds a number, and wherever somebody types one.
 */
export function keepExact(column: AnyColumn | undefined, text: string): string {
  return isMeasure(column) ? text.replace(/^(\d{1,3},\d{3})(?=\s*m{0,2}$)/, '$10') : text;
}

/** The same as it was typed. */
export function showExact(column: AnyColumn | undefined, kept: string): string {
  return isMeasure(column) ? kept.replace(/^(\d{1,3},\d{3})0(?=\s*m{0,2}$)/, '$1') : kept;
}

function isMeasure(column: AnyColumn | undefined): boolean {
  return column !== undefined && measures.includes(column);
}
