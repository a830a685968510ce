import {
  type AnyColumn,
  type ColumnOf,
  columnAt,
  eachSheet,
  letterOf,
  type SheetName,
  type SheetRow,
  type Sheets,
} from '../records/sheets.ts';
import { helpWith } from './columnHelp.ts';
import type { Row } from './Reading.ts';

/** What spreadsheets show where a formula fails, in the languages of their users, and where a column is too narrow. */
const names = [
  'N/A|REF!|VALUE!|NAME\\?|DIV/0!|NUM!|NULL!|SPILL!|CALC!|FIELD!|BLOCKED!|CONNECT!|UNKNOWN!|BUSY!|GETTING_DATA',
  'NV|BEZUG!|WERT!|ZAHL!|ÜBERLAUF!|KALK!|FELD!|BLOCKIERT!|VERBINDEN!|UNBEKANNT!|DATEN_ABRUFEN',
  'Н/Д|ССЫЛКА!|ЗНАЧ!|ЗНАЧЕН!|ИМЯ\\?|ДЕЛ/0!|ЧИСЛО!|ПУСТО!|ПЕРЕНОС!|ВЫЧИСЛ!|ПОЛЕ!',
];
const errorValue = new RegExp(`^(#(${names.join('|')})|#{3,}|(Err|Fehler|Ошибка):\\d{3})$`, 'iu');
/** How dates and times are read. */
const dateValue = /^(\d\d\.\d\d\.\d{4}|\d\d:\d\d)$/;
/** Versions often are dates, and what is wrong with the fibres, the rest of their row tells. */
const datedColumns: readonly AnyColumn[] = ['ConceptVersion', 'FiberRange'];

/** The cells of a workbook that show what a spreadsheet made of their value: an error, or of "1-2" a date. */
export class ErrorValues {
  /** The workbook without them. Rows that have none are the same. */
  readonly sheets: Sheets;
  readonly #cells = new Set<string>();
  readonly #lastRows: Readonly<Record<SheetName, number>>;

  constructor(sheets: Sheets) {
    this.sheets = eachSheet((sheet) =>
      sheets[sheet].map((row) => {
        const isLost = (letter: string, text: string) => isError(text) || isDateForName(sheet, letter, text);
        const lost = Object.entries(row.cells).filter(([letter, text]) => isLost(letter, text));
        if (lost.length === 0) return row;
        for (const [letter] of lost) this.#cells.add(`${sheet}!${letter}${row.row}`);
        const kept = Object.entries(row.cells).filter(([letter, text]) => !isLost(letter, text));
        return { row: row.row, cells: Object.fromEntries(kept) };
      }),
    );
    const isRecord = ({ cells }: SheetRow) => Object.values(cells).some((text) => !isError(text));
    this.#lastRows = eachSheet((sheet) => sheets[sheet].findLast(isRecord)?.row ?? Number.POSITIVE_INFINITY);
  }

  has<Sheet extends SheetName>({ sheet, number }: Row<Sheet>, column: ColumnOf<Sheet>): boolean {
    return this.#cells.has(`${sheet}!${letterOf(sheet, column)}${number}`);
  }

  /** Whether a row comes after the last record: lookups are often filled in further down, and find nothing there. */
  isSurplus({ sheet, number }: Row<SheetName>): boolean {
    return number > this.#lastRows[sheet];
  }
}

export function isError(text: string): boolean {
  return errorValue.test(text.trim());
}

/** Numbers, words to choose from and long texts are read by rules of their own. */
function isDateForName(sheet: SheetName, letter: string, text: string): boolean {
  const column = columnAt(sheet, letter);
  if (column === undefined || !dateValue.test(text.trim()) || datedColumns.includes(column)) return false;
  const { isNumber, isLong, choices } = helpWith(sheet, column);
  return !isNumber && !isLong && choices === undefined;
}
