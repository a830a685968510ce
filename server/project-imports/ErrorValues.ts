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

/**
 * Error values of spreadsheets without their leading "#", in English, German and Russian. The pattern below also
 * matches "###", which spreadsheets show in a column that is too narrow.
 */
const names = [
  'N/A|REF!|VALUE!|NAME\\?|DIV/0!|NUM!|NULL!|SPILL!|CALC!|FIELD!|BLOCKED!|CONNECT!|UNKNOWN!|BUSY!|GETTING_DATA',
  'NV|BEZUG!|WERT!|ZAHL!|ÜBERLAUF!|KALK!|FELD!|BLOCKIERT!|VERBINDEN!|UNBEKANNT!|DATEN_ABRUFEN',
  'Н/Д|ССЫЛКА!|ЗНАЧ!|ЗНАЧЕН!|ИМЯ\\?|ДЕЛ/0!|ЧИСЛО!|ПУСТО!|ПЕРЕНОС!|ВЫЧИСЛ!|ПОЛЕ!',
];
const errorValue = new RegExp(`^(#(${names.join('|')})|#{3,}|(Err|Fehler|Ошибка):\\d{3})$`, 'iu');
/**
 * Columns in which a date isn't an error: versions often are dates, and fibre ranges are checked against their row.
 */
const datedColumns: readonly AnyColumn[] = ['ConceptVersion', 'FiberRange'];

type Loss = Extract<IssueCode, 'ERROR_VALUE' | 'DATE_FOR_NAME' | 'DITTO_MARK'>;

/**
 * Finds the cells of a workbook whose value is lost: they show an error, a date that a spreadsheet made of "1-2",
 * or only a ditto mark.
 */
export class ErrorValues {
  /** The workbook without these cells. Rows that contain none of them are the same objects as before. */
  readonly sheets: Sheets;
  readonly #losses = new Map<string, Loss>();
  readonly #lastRows: Readonly<Record<SheetName, number>>;

  constructor(sheets: Sheets) {
    // Lazy, since few workbooks contain ids that look like dates.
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

  /** Returns why the value of a cell is lost, or undefined if it isn't. */
  lossAt<Sheet extends SheetName>({ sheet, number }: Row<Sheet>, column: ColumnOf<Sheet>): Loss | undefined {
    return this.#losses.get(`${sheet}!${letterOf(sheet, column)}${number}`);
  }

  /**
   * Whether a row lies below the last record. Lookup formulas are often filled in further down, where they show
   * errors.
   */
  isSurplus({ sheet, number }: Row<SheetName>): boolean {
    return number > this.#lastRows[sheet];
  }
}

function isError(text: string): boolean {
  return errorValue.test(text.trim());
}

/** Whether a date stands where a name or an id belongs. Numbers, choices and long texts have separate rules. */
function isDateForName(sheet: SheetName, letter: string, text: string): boolean {
  const column = columnAt(sheet, letter);
  if (column === undefined || !isDate(text.trim()) || datedColumns.includes(column)) return false;
  const { isNumber, isLong, choices } = helpWith(sheet, column);
  return !isNumber && !isLong && choices === undefined;
}
