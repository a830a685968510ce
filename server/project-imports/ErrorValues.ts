import { type ColumnOf, eachSheet, letterOf, type SheetName, type Sheets } from '../records/sheets.ts';
import type { Row } from './Reading.ts';

/** What spreadsheets show where a formula fails, in the languages of their users, and where a column is too narrow. */
const names = [
  'N/A|REF!|VALUE!|NAME\\?|DIV/0!|NUM!|NULL!|SPILL!|CALC!|FIELD!|BLOCKED!|CONNECT!|UNKNOWN!|BUSY!|GETTING_DATA',
  'NV|BEZUG!|WERT!|ZAHL!|ÜBERLAUF!|KALK!|FELD!|BLOCKIERT!|VERBINDEN!|UNBEKANNT!|DATEN_ABRUFEN',
  'Н/Д|ССЫЛКА!|ЗНАЧ!|ЗНАЧЕН!|ИМЯ\\?|ДЕЛ/0!|ЧИСЛО!|ПУСТО!|ПЕРЕНОС!|ВЫЧИСЛ!|ПОЛЕ!',
];
const errorValue = new RegExp(`^(#(${names.join('|')})|#{3,}|(Err|Fehler|Ошибка):\\d{3})$`, 'iu');

/** The cells of a workbook that show a spreadsheet's error where a value should be. */
export class ErrorValues {
  /** The workbook without them. Rows that have none are the same. */
  readonly sheets: Sheets;
  readonly #cells = new Set<string>();
  readonly #lastRows: Readonly<Record<SheetName, number>>;

  constructor(sheets: Sheets) {
    this.sheets = eachSheet((sheet) =>
      sheets[sheet].map((row) => {
        if (!Object.values(row.cells).some(isError)) return row;
        const cells = Object.entries(row.cells).filter(([letter, text]) => {
          if (isError(text)) this.#cells.add(`${sheet}!${letter}${row.row}`);
          return !isError(text);
        });
        return { row: row.row, cells: Object.fromEntries(cells) };
      }),
    );
    this.#lastRows = eachSheet((sheet) => {
      const last = this.sheets[sheet].findLast(({ cells }) => Object.keys(cells).length > 0);
      return last?.row ?? Number.POSITIVE_INFINITY;
    });
  }

  has<Sheet extends SheetName>({ sheet, number }: Row<Sheet>, column: ColumnOf<Sheet>): boolean {
    return this.#cells.has(`${sheet}!${letterOf(sheet, column)}${number}`);
  }

  /** Whether a row comes after the last record: lookups are often filled in further down, and find nothing there. */
  isSurplus({ sheet, number }: Row<SheetName>): boolean {
    return number > this.#lastRows[sheet];
  }
}

function isError(text: string): boolean {
  return errorValue.test(text.trim());
}
