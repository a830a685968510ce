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
import { findKnownIds } from './findKnownIds.ts';
import { isDate } from './isDate.ts';
import { isDitto } from './isDitto.ts';
import type { Row } from './Reading.ts';
import type { IssueCode } from './writeIssue.ts';

/** What spreadsheets show where a formula fails, in the languages of their users, and where a column is too narrow. */
const names = [
  'N/A|REF!|VALUE!|NAME\\?|DIV/0!|NUM!|NULL!|SPILL!|CALC!|FIELD!|BLOCKED!|CONNECT!|UNKNOWN!|BUSY!|GETTING_DATA',
  'NV|BEZUG!|WERT!|ZAHL!|ÜBERLAUF!|KALK!|FELD!|BLOCKIERT!|VERBINDEN!|UNBEKANNT!|DATEN_ABRUFEN',
  'Н/Д|ССЫЛКА!|ЗНАЧ!|ЗНАЧЕН!|ИМЯ\\?|ДЕЛ/0!|ЧИСЛО!|ПУСТО!|ПЕРЕНОС!|ВЫЧИСЛ!|ПОЛЕ!',
];
const errorValue = new RegExp(`^(#(${names.join('|')})|#{3,}|(Err|Fehler|Ошибка):\\d{3})$`, 'iu');
/** Versions often are dates, and what is wrong with the fibres, the rest of their row tells. */
const datedColumns: readonly AnyColumn[] = ['ConceptVersion', 'FiberRange'];

type Loss = Extract<IssueCode, 'ERROR_VALUE' | 'DATE_FOR_NAME' | 'DITTO_MARK'>;

/**
 * The cells of a workbook that don't show their value: but what a spreadsheet made of it, an error or of "1-2" a date, or
 * that another cell has it.
 */
export class ErrorValues {
  /** The workbook without them. Rows that have none are the same. */
  readonly sheets: Sheets;
  readonly #losses = new Map<string, Loss>();
  readonly #lastRows: Readonly<Record<SheetName, number>>;

  constructor(sheets: Sheets) {
    // Hardly any workbook has such ids.
    let isKnownId: ReturnType<typeof findKnownIds> | undefined;
    const findLoss = (sheet: SheetName, row: SheetRow, letter: string, text: string): Loss | undefined => {
      if (isError(text)) return 'ERROR_VALUE';
      if (isDitto(text.trim())) return 'DITTO_MARK';
      if (!isDateForName(sheet, letter, text)) return undefined;
      isKnownId ??= findKnownIds(sheets);
      return isKnownId(sheet, letter, row) ? undefined : 'DATE_FOR_NAME';
    };
    this.sheets = eachSheet((sheet) =>
      sheets[sheet].map((row) => {
        const kept = Object.entries(row.cells).filter(([letter, text]) => {
          const loss = findLoss(sheet, row, letter, text);
          if (loss) this.#losses.set(`${sheet}!${letter}${row.row}`, loss);
          return loss === undefined;
        });
        const isWhole = kept.length === Object.keys(row.cells).length;
        return isWhole ? row : { row: row.row, cells: Object.fromEntries(kept) };
      }),
    );
    const isRecord = ({ cells }: SheetRow) => Object.values(cells).some((text) => !isError(text));
    this.#lastRows = eachSheet((sheet) => sheets[sheet].findLast(isRecord)?.row ?? Number.POSITIVE_INFINITY);
  }

  has<Sheet extends SheetName>(row: Row<Sheet>, column: ColumnOf<Sheet>): boolean {
    return this.lossAt(row, column) !== undefined;
  }

  /** What a cell shows instead of its value, if anything. */
  lossAt<Sheet extends SheetName>({ sheet, number }: Row<Sheet>, column: ColumnOf<Sheet>): Loss | undefined {
    return this.#losses.get(`${sheet}!${letterOf(sheet, column)}${number}`);
  }

  /** Whether a row comes after the last record: lookups are often filled in further down, and find nothing there. */
  isSurplus({ sheet, number }: Row<SheetName>): boolean {
    return number > this.#lastRows[sheet];
  }
}

function isError(text: string): boolean {
  return errorValue.test(text.trim());
}

/** Numbers, words to choose from and long texts are read by rules of their own. */
function isDateForName(sheet: SheetName, letter: string, text: string): boolean {
  const column = columnAt(sheet, letter);
  if (column === undefined || !isDate(text.trim()) || datedColumns.includes(column)) return false;
  const { isNumber, isLong, choices } = helpWith(sheet, column);
  return !isNumber && !isLong && choices === undefined;
}
