import { type ColumnOf, type SheetName, sheetColumns } from '../records/sheets.ts';
import type { Reading, Row } from './Reading.ts';
import { toSameId } from './recordKeys.ts';
import { readShared } from './sharedAmount.ts';
import { findMeanings, type MeasureUnit, toMeasure } from './toMeasure.ts';
import type { IssueCode } from './writeIssue.ts';

/** A cell of a record. Mistakes in the cell are reported for this record. */
interface Cell<Sheet extends SheetName> {
  readonly row: Row<Sheet>;
  readonly column: ColumnOf<Sheet>;
  readonly objectKey: string;
}

interface Limit {
  readonly longest: number;
  readonly tooLong?: IssueCode;
  readonly missing?: IssueCode;
}

/**
 * Reads a required text. If it is missing or too long, reports that and returns a dash or the beginning of the
 * text, so that the rest of the record can still be shown.
 */
export function readText<Sheet extends SheetName>(
  reading: Reading,
  cell: Cell<Sheet>,
  { longest, tooLong = 'VALUE_TOO_LONG', missing = 'VALUE_MISSING' }: Limit,
): string {
  const text = cell.row.text(cell.column);
  if (text === '') reading.report({ severity: 'ERROR', code: missing, ...cell });
  if (text.length > longest) {
    reading.report({ severity: 'ERROR', code: tooLong, ...cell, values: { longest } });
  }
  return text.slice(0, longest) || '—';
}

/** Reads the street of a place. Returns a dash if it is missing, which is reported. */
export function readStreet(reading: Reading, row: Row<'PoP' | 'Schacht' | 'KVz'>, objectKey: string): string {
  const limit = { longest: 300, missing: 'ADDRESS_MISSING' } as const;
  return readText(reading, { row, column: 'Address', objectKey }, limit);
}

export function readOptional<Sheet extends SheetName>(
  reading: Reading,
  cell: Cell<Sheet>,
  limit: Limit,
): string | null {
  return cell.row.text(cell.column) === '' ? null : readText(reading, cell, limit);
}

export function readNote(
  reading: Reading,
  row: Row<Exclude<SheetName, 'ProjectInfo'>>,
  objectKey: string,
): string | null {
  return readOptional(reading, { row, column: 'Note', objectKey }, { longest: 4000 });
}

/** Reads a whole number. Null if the cell is empty or contains anything else; the latter is reported. */
export function readCount<Sheet extends SheetName>(
  reading: Reading,
  cell: Cell<Sheet>,
  smallest = 0,
): number | null {
  const text = cell.row.text(cell.column);
  if (text === '') return null;
  const count = /^\d{1,6}$/.test(text) ? Number(text) : -1;
  if (count >= smallest) return count;
  if (reportShared(reading, cell)) return null;
  reading.report({ severity: 'ERROR', code: 'NUMBER_UNREADABLE', ...cell, values: { smallest } });
  return null;
}

/**
 * Reads a measure, with or without its unit. Null if the cell is empty or contains anything else; the latter is
 * reported.
 */
export function readMeasure<Sheet extends SheetName>(
  reading: Reading,
  cell: Cell<Sheet>,
  unit: MeasureUnit,
): number | null {
  const text = cell.row.text(cell.column);
  const measure = toMeasure(text, unit);
  if (text === '' || (measure !== null && measure < 1_000_000)) return measure;
  if (reportShared(reading, cell)) return null;
  const meanings = findMeanings(text, unit);
  if (meanings) reading.report({ severity: 'ERROR', code: 'NUMBER_AMBIGUOUS', ...cell, values: meanings });
  else reading.report({ severity: 'ERROR', code: 'NUMBER_UNREADABLE', ...cell, values: { smallest: 0 } });
  return null;
}

/** Whether several rows share the amount in a cell. Reports that if so. */
function reportShared<Sheet extends SheetName>(reading: Reading, cell: Cell<Sheet>): boolean {
  const shared = readShared(cell.row.text(cell.column));
  if (shared === null) return false;
  const values = { value: shared.amount, cells: shared.cells };
  reading.report({ severity: 'ERROR', code: 'NUMBER_SHARED', ...cell, values });
  return true;
}

/** Reads a required whole number from 1. */
export function readNumber<Sheet extends SheetName>(reading: Reading, cell: Cell<Sheet>): number | null {
  if (cell.row.text(cell.column) !== '') return readCount(reading, cell, 1);
  reading.report({ severity: 'ERROR', code: 'VALUE_MISSING', ...cell });
  return null;
}

/** Reads one of a few words, in upper or lower case. Null for anything else, which is reported. */
export function readChoice<Sheet extends SheetName, Choice extends string>(
  reading: Reading,
  cell: Cell<Sheet>,
  choices: readonly Choice[],
  unknown: IssueCode = 'VALUE_UNKNOWN',
): Choice | null {
  const text = cell.row.text(cell.column).toLowerCase();
  const chosen = choices.find((choice) => choice.toLowerCase() === text);
  if (chosen !== undefined) return chosen;
  const code = text === '' ? 'VALUE_MISSING' : unknown;
  reading.report({ severity: 'ERROR', code, ...cell, values: { choices: choices.join(', ') } });
  return null;
}

/** Reports repeated names where users tell objects apart by them. */
export function checkUnique<Sheet extends SheetName>(
  reading: Reading,
  records: readonly { readonly row: Row<Sheet>; readonly key: string }[],
  column: ColumnOf<Sheet>,
  within: (row: Row<Sheet>) => string = () => '',
): void {
  const idByPlace = new Map<string, string>();
  for (const { row, key } of records) {
    const [idColumn = column]: readonly ColumnOf<Sheet>[] = sheetColumns[row.sheet];
    const id = row.text(idColumn);
    const name = row.text(column);
    const place = JSON.stringify([within(row), toSameId(name)]);
    // In a copied row, the repeated id is reported instead.
    const isCopy = id !== '' && toSameId(idByPlace.get(place) ?? '') === toSameId(id);
    if (name !== '' && idByPlace.has(place) && !isCopy) {
      reading.report({ severity: 'ERROR', code: 'VALUE_REPEATED', row, column, objectKey: key });
    }
    if (!idByPlace.has(place)) idByPlace.set(place, id);
  }
}

/** Whether the author of a row has marked it for review. */
export function needsReview(row: Row<'PoP' | 'Connections' | 'SpliceMap' | 'EVSSpliceMap'>): boolean {
  return !['', 'CONFIRMED'].includes(row.text('ReviewStatus').toUpperCase());
}
