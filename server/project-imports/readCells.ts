import { type ColumnOf, type SheetName, sheetColumns } from '../records/sheets.ts';
import type { Reading, Row } from './Reading.ts';
import { toSameId } from './recordKeys.ts';
import { readShared } from './sharedAmount.ts';
import { findMeanings, type MeasureUnit, toMeasure } from './toMeasure.ts';
import type { IssueCode } from './writeIssue.ts';

/** A cell of a record: what is wrong with it is reported as the record's. */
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
 * A text that has to be there. A dash stands in for one that isn't, and the beginning for one that is too long, so that
 * the rest can still be shown.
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

/** The street of a place; a dash stands in for one that is missing. */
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

/** A whole number; null when the cell is empty or holds something else, which is reported. */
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

/** A measure, with or without its unit; null when the cell is empty or holds something else, which is reported. */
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

/** Reports an amount that several rows share. */
function reportShared<Sheet extends SheetName>(reading: Reading, cell: Cell<Sheet>): boolean {
  const shared = readShared(cell.row.text(cell.column));
  if (shared === null) return false;
  const values = { value: shared.amount, cells: shared.cells };
  reading.report({ severity: 'ERROR', code: 'NUMBER_SHARED', ...cell, values });
  return true;
}

/** A whole number from 1 on that has to be there. */
export function readNumber<Sheet extends SheetName>(reading: Reading, cell: Cell<Sheet>): number | null {
  if (cell.row.text(cell.column) !== '') return readCount(reading, cell, 1);
  reading.report({ severity: 'ERROR', code: 'VALUE_MISSING', ...cell });
  return null;
}

/** One of a few words, written in whatever case; null for anything else, which is reported. */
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

/** Reports names that stand twice where people tell things apart by them. */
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
    // Of a row that was copied, its id is reported.
    const isCopy = id !== '' && toSameId(idByPlace.get(place) ?? '') === toSameId(id);
    if (name !== '' && idByPlace.has(place) && !isCopy) {
      reading.report({ severity: 'ERROR', code: 'VALUE_REPEATED', row, column, objectKey: key });
    }
    if (!idByPlace.has(place)) idByPlace.set(place, id);
  }
}

/** Whether the author of a row still wants somebody to look at it. */
export function needsReview(row: Row<'PoP' | 'Connections' | 'SpliceMap' | 'EVSSpliceMap'>): boolean {
  return !['', 'CONFIRMED'].includes(row.text('ReviewStatus').toUpperCase());
}
