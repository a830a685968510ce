import type { ImportIssue, IssueSeverity, Lineage } from '../../src/core/contracts/importModel.ts';
import { type ColumnOf, letterOf, type SheetName, type Sheets } from './sheets.ts';
import { type IssueCode, type IssueLanguage, writeIssue } from './writeIssue.ts';

/** A row whose cells are asked for by their column's name. */
export interface Row<Sheet extends SheetName> {
  readonly sheet: Sheet;
  readonly number: number;
  /** Trimmed; empty when the cell is. */
  readonly text: (column: ColumnOf<Sheet>) => string;
}

interface Finding<Sheet extends SheetName> {
  readonly severity: IssueSeverity;
  readonly code: IssueCode;
  readonly row?: Row<Sheet>;
  /** The cell to look at first. */
  readonly column?: ColumnOf<Sheet>;
  readonly objectKey?: string;
  /** What the message tells beside sheet, row and column. */
  readonly values?: Readonly<Record<string, string | number>>;
  readonly details?: Readonly<Record<string, unknown>>;
}

/** The cells of an import while its model is made from them, and what is noticed on the way. */
export class Reading {
  readonly issues: ImportIssue[] = [];
  readonly #sheets: Sheets;
  readonly #language: IssueLanguage;
  /** What else is known of where a record came from: its place on the page of a PDF. */
  readonly #originOf: (key: string) => Partial<Lineage>;

  constructor(sheets: Sheets, language: IssueLanguage, originOf: (key: string) => Partial<Lineage>) {
    this.#sheets = sheets;
    this.#language = language;
    this.#originOf = originOf;
  }

  rows<Sheet extends SheetName>(sheet: Sheet): Row<Sheet>[] {
    return this.#sheets[sheet].map(({ row, cells }) => ({
      sheet,
      number: row,
      text: (column) => cells[letterOf(sheet, column)]?.trim() ?? '',
    }));
  }

  lineage(row: { readonly sheet: SheetName; readonly number: number }, key: string): Lineage {
    return {
      sourceType: 'EXCEL',
      sheet: row.sheet,
      rowNumber: row.number,
      sourceMethod: 'EXCEL_CELL',
      sourceKey: `${row.sheet}!${row.number}`,
      corrections: [],
      ...this.#originOf(key),
    };
  }

  report<Sheet extends SheetName>(finding: Finding<Sheet>): void {
    const { severity, code, row, column, objectKey, values = {}, details } = finding;
    const place = row && { sheet: row.sheet, row: row.number, ...(column && { column }) };
    this.issues.push({
      severity,
      code,
      message: writeIssue(this.#language, code, { ...values, ...place }),
      requiresResolutionBeforeApply: severity === 'ERROR' || severity === 'REVIEW_REQUIRED',
      ...(objectKey !== undefined && { objectKey }),
      ...(row && { lineage: this.lineage(row, objectKey ?? '') }),
      details: {
        ...place,
        ...(row &&
          column && {
            field: column,
            fields: [{ column: letterOf(row.sheet, column), value: row.text(column) }],
          }),
        ...details,
      },
    });
  }
}
