import type { CellEdit } from '../../../src/core/contracts/importWorkbook.ts';
import { found, Refusal } from '../../Refusal.ts';
import { columnAt, eachSheet, type SheetName, sheetNames } from '../../records/sheets.ts';
import type { WorkbookEdits } from '../../records/workbookChanges.ts';
import type { Sentence } from '../../records/writeSentence.ts';
import { keepExact } from '../exactMeasure.ts';
import { type FullImport, modelOf } from '../modelOf.ts';
import type { IssueLanguage } from '../writeIssue.ts';
import { type Correction, tryEdits } from './correctImport.ts';
import { correctSheets, nextRowNumber, openSheets } from './correctSheets.ts';
import { uploadedRows } from './uploadedRows.ts';

type Edited = Pick<Correction, 'summary' | 'edits'>;

const nothing: WorkbookEdits = { cells: [], addedRows: [], removedRows: [] };

/** Writes the texts that the user has typed into cells. Skips cells that already contain them. */
export function editCells(draft: FullImport, typedCells: readonly CellEdit[]): Edited {
  const rows = openSheets(correctSheets(draft.source.sheets, draft.changes));
  const originals = eachSheet((sheet) => uploadedRows(draft, sheet));
  const cells = typedCells.flatMap(({ sheet: name, row, column, value: typed }) => {
    const sheet = findSheet(name);
    const known = rows[sheet].get(row)?.cells;
    const original = originals[sheet].get(row)?.cells[column];
    const exact = keepExact(columnAt(sheet, column), typed.trim());
    // A cell that is restored to its uploaded text is as ambiguous as before.
    const isTakenBack = typed.trim() === original && ![original, exact].includes(known?.[column] ?? '');
    const value = isTakenBack ? original : exact;
    // The client sends "CONFIRMED" for whole groups of issues, which must not overwrite the values that these are
    // about.
    const isReview = columnAt(sheet, column) === 'ReviewStatus';
    const isStray = value === 'CONFIRMED' && !isReview && value !== original;
    if (known === undefined || columnAt(sheet, column) === undefined || isStray) throw notEditable();
    // An empty text stands for a formula without a stored result, and can be cleared like any other value.
    return (value || undefined) === known[column] ? [] : { sheet, row, column, value };
  });
  return { summary: summarize(cells), edits: { ...nothing, cells } };
}

function summarize(cells: WorkbookEdits['cells']): Sentence {
  const [first] = cells;
  if (first && cells.length === 1) {
    const { sheet, row, column } = first;
    return { code: 'CELL_CORRECTED', values: { sheet, row, column: columnAt(sheet, column) ?? column } };
  }
  const code = cells.every(({ value }) => value === 'CONFIRMED') ? 'ROWS_CONFIRMED' : 'CELLS_CORRECTED';
  return { code, values: { count: cells.length } };
}

/** Adds a row below all others. */
export function addRow(
  draft: FullImport,
  sheetName: string,
  typed: Readonly<Record<string, string>>,
): Edited {
  const sheet = findSheet(sheetName);
  const cells = Object.entries(typed).flatMap(([column, value]) =>
    value.trim() === '' ? [] : [[column, keepExact(columnAt(sheet, column), value.trim())] as const],
  );
  if (cells.length === 0) throw new Refusal(400, 'VALIDATION_ERROR');
  if (cells.some(([column]) => columnAt(sheet, column) === undefined)) throw notEditable();
  const row = nextRowNumber(correctSheets(draft.source.sheets, draft.changes), draft.changes, sheet);
  const added = { sheet, row, cells: Object.fromEntries(cells) };
  return {
    summary: { code: 'ROW_ADDED', values: { sheet, row } },
    edits: { ...nothing, addedRows: [added] },
  };
}

/** Removes an added row. Rows of the uploaded file can't be removed. */
export function removeRow(draft: FullImport, sheetName: string, row: number): Edited {
  const sheet = findSheet(sheetName);
  const rows = correctSheets(draft.source.sheets, draft.changes)[sheet];
  const isUploaded = draft.source.sheets[sheet].some((uploaded) => uploaded.row === row);
  found(rows.find((known) => known.row === row));
  if (isUploaded) throw notEditable();
  return {
    summary: { code: 'ROW_REMOVED', values: { sheet, row } },
    edits: { ...nothing, removedRows: [{ sheet, row }] },
  };
}

/**
 * Refuses edits that add a POP to the workbook after an administrator has confirmed the automatically created one:
 * the decisions about that one would be lost silently. The administrator can withdraw them first.
 */
export function protectConfirmedPop(draft: FullImport, edits: WorkbookEdits, language: IssueLanguage): void {
  const { pops, sourceMeta } = modelOf(draft, language);
  const isConfirmed = pops.some(({ recognitionStatus }) => recognitionStatus === 'ADMIN_CONFIRMED');
  if (!sourceMeta.popAutoCreated || !isConfirmed) return;
  if (!tryEdits(draft, edits, language).sourceMeta.popAutoCreated) {
    throw new Refusal(409, 'EXCEL_POP_REVIEW_REBASE_REQUIRED');
  }
}

function findSheet(name: string): SheetName {
  const sheet = sheetNames.find((known) => known === name);
  if (sheet === undefined) throw notEditable();
  return sheet;
}

function notEditable(): Refusal {
  return new Refusal(422, 'EXCEL_FIELD_NOT_EDITABLE');
}
