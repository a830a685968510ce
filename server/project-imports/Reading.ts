import type { ImportIssue, IssueSeverity, Lineage } from '../../src/core/contracts/importModel.ts';
import type { WorkbookContents } from '../records/projectImports.ts';
import {
  type ColumnOf,
  letterOf,
  type SheetName,
  type SheetRow,
  type Sheets,
  sheetColumns,
  sheetNames,
} from '../records/sheets.ts';
import { ErrorValues } from './ErrorValues.ts';
import { MissingParts } from './MissingParts.ts';
import { findKeys, keyOf, type RecordKeys, type RecordSheet } from './recordKeys.ts';
import { listLostIds } from './workbook/listLostIds.ts';
import { type IssueCode, type IssueLanguage, writeIssue } from './writeIssue.ts';

/** A row that describes a record. Other rows refer to the record by its id. */
export interface RecordRow<Sheet extends RecordSheet> {
  readonly row: Row<Sheet>;
  /** Key of the record that the row describes. */
  readonly key: string;
  /** Whether the row has an id that no row above it has. Other rows can't refer to a row without one. */
  readonly hasOwnId: boolean;
}

/** A row whose cells are read by the names of their columns. */
export interface Row<Sheet extends SheetName> {
  readonly sheet: Sheet;
  readonly number: number;
  /** Returns the trimmed text of a cell, or an empty string. */
  readonly text: (column: ColumnOf<Sheet>) => string;
}

export function readRows<Sheet extends SheetName>(sheets: Sheets, sheet: Sheet): Row<Sheet>[] {
  return sheets[sheet].map((row) => readRow(sheet, row));
}

export function readRow<Sheet extends SheetName>(sheet: Sheet, { row, cells }: SheetRow): Row<Sheet> {
  return { sheet, number: row, text: (column) => cells[letterOf(sheet, column)]?.trim() ?? '' };
}

interface Finding<Sheet extends SheetName> {
  readonly severity: IssueSeverity;
  readonly code: IssueCode;
  readonly row?: Row<Sheet>;
  /** Column of the cell to look at first. */
  readonly column?: ColumnOf<Sheet>;
  /** Sheet to look at if no row is given. If the workbook lacks this sheet, that is reported, too. */
  readonly lackingSheet?: SheetName;
  /** Name of a sheet that the template doesn't have. */
  readonly otherSheet?: string;
  readonly objectKey?: string;
  /** Values for the message, besides sheet, row, column and the text of the cell. */
  readonly values?: Readonly<Record<string, string | number>>;
  readonly details?: Readonly<Record<string, unknown>>;
  /** Findings with the same code, sheet and cause become one issue that lists all their rows. */
  readonly cause?: string;
}

/** Row and record of a finding. */
interface Spot {
  readonly row: number | undefined;
  readonly objectKey: string | undefined;
}

/**
 * If more ids are lost (`listLostIds`), a message lists none of them, since the user couldn't compare so many with
 * the rows of the sheet.
 */
const MOST_LOST_IDS = 3;

/** Reads the cells of an import while its model is built, and collects the issues. */
export class Reading {
  /**
   * Functions that write the issues. Called after everything has been read, since later findings add rows to them.
   */
  readonly #issues: (() => ImportIssue)[] = [];
  readonly #spots = new Map<string, Spot[]>();
  readonly #sheets: Sheets;
  readonly #errors: ErrorValues;
  readonly #missing: MissingParts;
  readonly #language: IssueLanguage;
  /** Returns further details of where a record came from, such as its place on the page of a PDF. */
  readonly #originOf: (key: string) => Partial<Lineage>;
  readonly #keys = new Map<RecordSheet, RecordKeys>();

  constructor(
    sheets: Sheets,
    language: IssueLanguage,
    originOf: (key: string) => Partial<Lineage>,
    workbook: Partial<WorkbookContents> = {},
  ) {
    this.#errors = new ErrorValues(sheets);
    this.#missing = new MissingParts(sheets, workbook);
    this.#sheets = this.#errors.sheets;
    this.#language = language;
    this.#originOf = originOf;
    for (const sheet of sheetNames) this.#reportErrors(sheet, sheets[sheet]);
  }

  /** Sorted like the workbook, so that the user can go through it from front to back. */
  get issues(): ImportIssue[] {
    const sheets: readonly (string | undefined)[] = sheetNames;
    const sheetOf = ({ lineage }: ImportIssue) => sheets.indexOf(lineage?.sheet);
    const rowOf = ({ lineage }: ImportIssue) => lineage?.rowNumber ?? Number.MAX_SAFE_INTEGER;
    return this.#issues
      .map((write) => write())
      .sort((a, b) => sheetOf(a) - sheetOf(b) || rowOf(a) - rowOf(b));
  }

  rows<Sheet extends SheetName>(sheet: Sheet): Row<Sheet>[] {
    return readRows(this.#sheets, sheet);
  }

  /** Whether the author has filled in a cell. A cell whose value is lost has no text, but wasn't left empty. */
  isFilled<Sheet extends SheetName>(row: Row<Sheet>, column: ColumnOf<Sheet>): boolean {
    return row.text(column) !== '' || this.#errors.has(row, column);
  }

  /** Returns the rows of a sheet with the keys of their records. Reports missing and repeated ids. */
  records<Sheet extends RecordSheet>(sheet: Sheet): RecordRow<Sheet>[] {
    const { byRow, faults } = this.#keysOf(sheet);
    const [column]: readonly ColumnOf<Sheet>[] = sheetColumns[sheet];
    const rows = this.rows(sheet).filter((row) => !this.#errors.isSurplus(row));
    const lostIds = faults.size === 0 ? [] : listLostIds(this.#sheets, sheet);
    const lost = lostIds.length > MOST_LOST_IDS ? '' : lostIds.join(', ');
    return rows.map((row) => {
      const key = byRow.get(row.number) ?? '';
      const fault = faults.get(row.number);
      if (fault) {
        const { code, ...values } = { ...fault, ...(lost && { lost }) };
        // If no id is lost, this row is merely a copy, and the first row with the id is right. Otherwise either row
        // may have the wrong id.
        const details = lost && fault.code === 'VALUE_REPEATED' ? { rivalRow: fault.first } : {};
        this.report({ severity: 'ERROR', code, row, column, objectKey: key, values, details });
      }
      return { row, key, hasOwnId: fault === undefined };
    });
  }

  /**
   * Returns the key of the record that a cell refers to by its id, or null if there is none. That is reported,
   * unless a record with a missing or repeated id may be the one that is meant.
   */
  refer<Sheet extends SheetName>(
    row: Row<Sheet>,
    column: ColumnOf<Sheet>,
    target: RecordSheet,
    objectKey?: string,
  ): string | null {
    const { known, faults } = this.#keysOf(target);
    const id = row.text(column);
    const key = keyOf(target, id);
    if (id !== '' && known.has(key)) return key;
    const place = { row, column, objectKey };
    if (id === '') this.report({ severity: 'ERROR', code: 'VALUE_MISSING', ...place });
    else if (this.#missing.hasSheet(target)) this.#reportMissing(target);
    else if (faults.size === 0) {
      const code = target === 'PoP' ? 'POP_REFERENCE_NOT_FOUND' : 'REFERENCE_NOT_FOUND';
      this.report({ severity: 'ERROR', code, ...place, values: { target }, cause: key });
    }
    return null;
  }

  hasRecord(sheet: RecordSheet, id: string): boolean {
    return id !== '' && this.#keysOf(sheet).known.has(keyOf(sheet, id));
  }

  #keysOf(sheet: RecordSheet): RecordKeys {
    const keys = this.#keys.get(sheet) ?? findKeys(sheet, this.#sheets[sheet]);
    this.#keys.set(sheet, keys);
    return keys;
  }

  lineage({ sheet, number }: { readonly sheet: string; readonly number?: number }, key: string): Lineage {
    return {
      sourceType: 'EXCEL',
      sheet,
      ...(number !== undefined && { rowNumber: number }),
      sourceMethod: 'EXCEL_CELL',
      sourceKey: number === undefined ? sheet : `${sheet}!${number}`,
      corrections: [],
      ...this.#originOf(key),
    };
  }

  /**
   * Adds a finding, unless it only follows from a cell whose value is lost. If it follows from a missing sheet or
   * column, that is reported instead.
   */
  report<Sheet extends SheetName>(finding: Finding<Sheet>): void {
    const { severity, row, column, lackingSheet } = finding;
    if (lackingSheet) this.requireSheet(lackingSheet);
    if (row && (this.#errors.isSurplus(row) || (column && this.#errors.has(row, column)))) return;
    const isEmpty = severity === 'ERROR' && row && column && !this.isFilled(row, column);
    if (row && this.#missing.hasSheet(row.sheet)) this.#reportMissing(row.sheet);
    else if (isEmpty && this.#missing.hasColumn(row.sheet, column)) {
      this.#add({ ...finding, code: 'COLUMN_MISSING', cause: column });
    } else this.#add(finding);
  }

  /** Reports the sheet if the workbook lacks it. */
  requireSheet(sheet: SheetName): void {
    if (this.#missing.hasSheet(sheet)) this.#reportMissing(sheet);
  }

  #reportMissing(sheet: SheetName): void {
    const finding = { severity: 'ERROR', code: 'SHEET_MISSING', values: { sheet }, cause: sheet } as const;
    this.#add({ ...finding, lackingSheet: sheet });
  }

  #reportErrors<Sheet extends SheetName>(sheet: Sheet, rows: readonly SheetRow[]): void {
    const columns: readonly ColumnOf<Sheet>[] = sheetColumns[sheet];
    /** By the letter of a column, the last row so far with a value there. */
    const above = new Map<string, SheetRow>();
    for (const [at, cells] of rows.entries()) {
      const kept = this.#sheets[sheet][at];
      if (kept) for (const letter of Object.keys(kept.cells)) above.set(letter, kept);
      if (cells === kept) continue;
      const row = readRow(sheet, cells);
      const broken = columns.filter((column) => this.#errors.has(row, column));
      if (this.#errors.isSurplus(row)) {
        this.#add({ severity: 'ERROR', code: 'ERROR_ROWS', row, column: broken[0], cause: 'rows' });
        continue;
      }
      const objectKey = this.#ownerOf(sheet, cells);
      for (const column of broken) {
        this.#reportLoss(row, column, objectKey, above.get(letterOf(sheet, column)));
      }
    }
  }

  /**
   * Reports cells that were lost for the same reason as one issue: names that became dates, or ditto marks for one
   * text.
   */
  #reportLoss<Sheet extends SheetName>(
    row: Row<Sheet>,
    column: ColumnOf<Sheet>,
    objectKey: string | undefined,
    above: SheetRow | undefined,
  ): void {
    const severity = column === 'Note' || column === 'Description' ? 'WARNING' : 'ERROR';
    const place = { severity, row, column, objectKey } as const;
    const code = this.#errors.lossAt(row, column);
    if (code === 'DITTO_MARK') {
      const values = { above: above?.cells[letterOf(row.sheet, column)] ?? '—' };
      this.#add({ ...place, code, values, cause: `${column} ${above?.row ?? 0}` });
    } else if (code) this.#add({ ...place, code, ...(code === 'DATE_FOR_NAME' && { cause: column }) });
  }

  /** Warns of formulas whose results aren't stored in the workbook, until the user enters values for them. */
  reportFormulas(): void {
    for (const sheet of sheetNames) this.#reportFormulas(sheet);
  }

  #reportFormulas<Sheet extends SheetName>(sheet: Sheet): void {
    const columns: readonly ColumnOf<Sheet>[] = sheetColumns[sheet];
    for (const { row, cells } of this.#sheets[sheet]) {
      for (const column of columns) {
        if (cells[letterOf(sheet, column)] !== '') continue;
        const finding = { severity: 'WARNING', code: 'FORMULAS_WITHOUT_RESULT', cause: column } as const;
        this.#add({ ...finding, row: readRow(sheet, { row, cells }), column });
      }
    }
  }

  /** Returns the key of the record that a row describes or adds details to. */
  #ownerOf(sheet: SheetName, { row, cells }: SheetRow): string | undefined {
    const find = (target: RecordSheet, id = '') =>
      this.hasRecord(target, id.trim()) ? keyOf(target, id.trim()) : undefined;
    switch (sheet) {
      case 'ProjectInfo':
        return 'project';
      case 'Connections':
      case 'EVSSpliceMap':
        return find('Cables', cells[letterOf(sheet, 'CableId')]);
      case 'SpliceMap':
        return find('Muffe', cells[letterOf(sheet, 'MuffeId')]);
      default:
        return this.#keysOf(sheet).byRow.get(row);
    }
  }

  #add<Sheet extends SheetName>(finding: Finding<Sheet>): void {
    const { code, row, cause, objectKey } = finding;
    const key = cause !== undefined && JSON.stringify([code, row?.sheet, cause]);
    const known = key && this.#spots.get(key);
    const spots = known || [];
    spots.push({ row: row?.number, objectKey });
    if (known) return;
    if (key) this.#spots.set(key, spots);
    this.#issues.push(() => this.#write(finding, spots));
  }

  #write<Sheet extends SheetName>(finding: Finding<Sheet>, spots: readonly Spot[]): ImportIssue {
    const { severity, code, row, column, objectKey, cause, details } = finding;
    const otherSheet = finding.lackingSheet ?? finding.otherSheet;
    const source = row ?? (otherSheet && { sheet: otherSheet });
    const place = row && { sheet: row.sheet, row: row.number, ...(column && { column }) };
    const values = { ...(row && column && { value: row.text(column) }), ...finding.values };
    const rows = [...new Set(spots.flatMap((spot) => spot.row ?? []))].sort((a, b) => a - b);
    const others = new Set(spots.flatMap((spot) => spot.objectKey ?? []));
    others.delete(objectKey ?? '');
    return {
      severity,
      code,
      message: writeIssue(this.#language, code, values, place && { ...place, rows }),
      requiresResolutionBeforeApply: severity === 'ERROR' || severity === 'REVIEW_REQUIRED',
      ...(objectKey !== undefined && { objectKey }),
      ...(others.size > 0 && { affectedObjects: [...others] }),
      ...(source && { lineage: this.lineage(source, objectKey ?? '') }),
      details: {
        ...(source && { sheet: source.sheet }),
        ...place,
        ...(rows.length > 1 && { rows }),
        ...(row &&
          column && {
            field: column,
            fields: [{ column: letterOf(row.sheet, column), value: row.text(column) }],
          }),
        ...(finding.values?.expected !== undefined && { expected: String(finding.values.expected) }),
        ...(cause !== undefined && { cause }),
        ...details,
      },
    };
  }
}
