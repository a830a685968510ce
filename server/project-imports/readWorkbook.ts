import { toPlainLine, toPlainText } from '../../src/core/contracts/toPlainText.ts';
import { Refusal } from '../Refusal.ts';
import type { UnreadSheet, WorkbookContents } from '../records/projectImports.ts';
import {
  type AnyColumn,
  eachSheet,
  type SheetName,
  type SheetRow,
  sheetColumns,
  sheetNames,
} from '../records/sheets.ts';
import { keepExact } from './exactMeasure.ts';
import { joinLines } from './joinLines.ts';
import { readTables, type Table, type TableRow } from './readTables.ts';
import { saysNothing } from './saysNothing.ts';
import { shareAmong } from './sharedAmount.ts';
import { toPlainName } from './toPlainName.mjs';
import { unifyIds } from './unifyIds.ts';

/** Columns with long texts. All others contain names, numbers or choices. */
const longTexts: readonly AnyColumn[] = ['Description', 'Note'];

/**
 * Amounts that add up, so that one in a merged cell may be the total of its rows. Other numbers identify something,
 * or describe what several rows can have in common.
 */
const amounts: readonly AnyColumn[] = [
  ...(['HaCount', 'WeCount', 'PlannedCassettes'] as const),
  ...(['HeaderFibers', 'HeaderBundles', 'DesignLengthMeters'] as const),
];

/**
 * Reads the cells of an uploaded workbook. Finds sheets and columns of the template by their names, wherever they
 * are. Refuses a workbook without any of these sheets.
 */
export async function readWorkbook(bytes: Uint8Array, signal?: AbortSignal): Promise<WorkbookContents> {
  const tables = (await readTables({ bytes, sheetNames }, signal)).map(toPlainTable);
  if (tables.length === 0) throw new Refusal(422, 'INVALID_EXCEL_FORMAT');
  const found = sheetNames.flatMap((sheet) => findSheet(sheet, tables) ?? []);
  if (found.length === 0) throw new Refusal(422, 'EXCEL_NOT_FASERKONZEPT');
  const bySheet = new Map(found.map((known) => [known.sheet, known]));
  const byTable = new Map(found.map((known) => [known.table, known]));
  const columns = found.flatMap(({ sheet, places, rows }) =>
    [...places].map(([column, at]) => ({ sheet, column, at, rows: findDifferences(rows, at) })),
  );
  return {
    sheets: unifyIds(eachSheet((sheet) => readRows(bySheet.get(sheet)))),
    sheetNames: tables.map((table) => byTable.get(table)?.sheet ?? table.name),
    unreadSheets: tables.flatMap((table) => (byTable.has(table) ? [] : describeUnread(table))),
    formulaCells: tables.reduce((count, { formulaCells }) => count + formulaCells, 0),
    missingSheets: sheetNames.filter((sheet) => !bySheet.has(sheet)),
    missingColumns: columns.flatMap(({ sheet, column, at }) => (at.length === 0 ? { sheet, column } : [])),
    unknownColumns: found.flatMap(({ sheet, unknown }) => unknown.map((header) => ({ sheet, header }))),
    repeatedColumns: columns.flatMap(({ sheet, column, rows }) =>
      rows.length > 0 ? { sheet, column, rows } : [],
    ),
    struckRows: found.flatMap(({ sheet, table }) =>
      table.struckRows.length > 0 ? { sheet, rows: table.struckRows } : [],
    ),
    comments: found.flatMap(({ sheet, table }) =>
      table.comments > 0 ? { sheet, count: table.comments } : [],
    ),
  };
}

/** Normalizes texts, so that those that look the same are equal. Removes cells that show nothing. */
function toPlainTable(table: Table): Table {
  const toPlainRow = (texts: TableRow): TableRow =>
    new Map(
      [...texts].flatMap(([column, text]) => {
        const plain = toPlainText(text).trim();
        return plain !== '' || text === '' ? [[column, plain]] : [];
      }),
    );
  return { ...table, rows: new Map([...table.rows].map(([row, texts]) => [row, toPlainRow(texts)])) };
}

interface FoundSheet {
  readonly sheet: SheetName;
  readonly table: Table;
  /** Column numbers in the workbook by column of the template. The same header can occur more than once. */
  readonly places: ReadonlyMap<AnyColumn, readonly number[]>;
  /** Headers of filled columns that the template doesn't have. */
  readonly unknown: readonly string[];
  /** The rows below the headers, from top to bottom. */
  readonly rows: readonly (readonly [number, TableRow])[];
}

/**
 * Finds a sheet by its name if it has headers of the template. There may be a title above the headers, and they may
 * be repeated on each page.
 */
function findSheet(sheet: SheetName, tables: readonly Table[]): FoundSheet | undefined {
  const name = toPlainName(sheet);
  const namesakes = tables.filter((table) => toPlainName(table.name) === name);
  const table = namesakes.find((namesake) => namesake.name === sheet) ?? namesakes[0];
  const rows = [...(table?.rows ?? [])].sort(([a], [b]) => a - b);
  for (const [at, [, row]] of rows.entries()) {
    const places = findColumns(sheet, row);
    const count = countFound(places);
    if (table === undefined || count < 2) continue;
    // If the headers take two rows, merged cells bring all of them into the lower one.
    const [, next] = rows[at + 1] ?? [];
    if (next && countFound(findColumns(sheet, next)) > count) continue;
    const isHeader = (other: TableRow) => [...other].every(([place, text]) => text === row.get(place));
    const records = rows.slice(at + 1).filter(([, other]) => !isHeader(other));
    const known = new Set([...places.values()].flat());
    const filled = new Set(records.flatMap(([, record]) => [...record.keys()]));
    const unknown = [...filled]
      .filter((place) => !known.has(place))
      .sort((a, b) => a - b)
      .map((place) => toPlainLine(row.get(place) ?? '') || toLetters(place));
    return { sheet, table, places, unknown, rows: records };
  }
  return undefined;
}

/** Describes a sheet that isn't read. Skips sheets that are empty or have only the headers of the template. */
function describeUnread(table: Table): UnreadSheet[] {
  const likely = sheetNames
    .flatMap((sheet) => findSheet(sheet, [{ ...table, name: sheet }]) ?? [])
    .filter(({ sheet, places }) => places.get(sheetColumns[sheet][0])?.length)
    .sort((a, b) => countFound(b.places) - countFound(a.places));
  const [model] = likely;
  if (table.rows.size === 0 || model?.rows.length === 0) return [];
  return [{ name: table.name, isHidden: table.isHidden, model: model?.sheet ?? null }];
}

function findColumns(sheet: SheetName, row: TableRow): FoundSheet['places'] {
  const headers = [...row].map(([place, text]) => [place, toPlainName(text)] as const);
  return new Map(
    sheetColumns[sheet].map((column) => {
      const name = toPlainName(column);
      return [column, headers.flatMap(([place, header]) => (header === name ? place : []))];
    }),
  );
}

function countFound(places: FoundSheet['places']): number {
  return [...places.values()].filter(({ length }) => length > 0).length;
}

/** Lists the rows in which further columns of the same name differ from the first one. */
function findDifferences(rows: FoundSheet['rows'], [first = 0, ...others]: readonly number[]): number[] {
  return rows.flatMap(([row, texts]) =>
    others.some((other) => texts.has(other) && texts.get(other) !== texts.get(first)) ? row : [],
  );
}

function readRows(found: FoundSheet | undefined): SheetRow[] {
  if (found === undefined) return [];
  const { sheet, table, rows } = found;
  const columns = [...found.places];
  const [cityPlace = 0] = found.places.get('City') ?? [];
  const read = (row: number, column: AnyColumn, place: number, text: string) => {
    if (longTexts.includes(column)) return text;
    if (column === 'Address') return joinLines(text, table.rows.get(row)?.get(cityPlace) ?? '');
    const shared = amounts.includes(column) && table.shared.get(`${row},${place}`);
    if (shared) return shareAmong(toPlainLine(text), shared);
    return table.exact.has(`${row},${place}`) ? keepExact(column, text) : toPlainLine(text);
  };
  return rows.flatMap(([row, texts]) => {
    const cells = columns.flatMap(([column, [place = 0]], at) => {
      const text = texts.get(place);
      return text === undefined || saysNothing(sheet, column, text)
        ? []
        : [[String.fromCharCode(65 + at), read(row, column, place, text)] as const];
    });
    // Formulas are often filled in below the last record.
    const isRecord = cells.some(([letter, text]) => text !== '' || letter === 'A');
    return isRecord ? { row, cells: Object.fromEntries(cells) } : [];
  });
}

/** Returns the letters of a column in a spreadsheet: "A", "Z", "AA". */
function toLetters(column: number): string {
  const rest = Math.floor((column - 1) / 26);
  return (rest > 0 ? toLetters(rest) : '') + String.fromCharCode(65 + ((column - 1) % 26));
}
