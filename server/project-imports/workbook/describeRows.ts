/*
 * Builds one page of a sheet as it stands after all corrections. The search narrows the corrected
 * rows first, then either a page or a single row is cut from the matches, and the corrections,
 * suggestions and reference labels are worked out for just those rows. Search, suggestions and
 * labels use the texts as they are stored, whereas the cells shown and the listed corrections pass
 * through showRow first.
 */
import { z } from 'zod';
import type { ExcelRowPage } from '../../../src/core/contracts/importWorkbook.ts';
import { containsText } from '../../../src/core/display/containsText.ts';
import { columnAt, lettersOf, type SheetName, type SheetRow, sheetNames } from '../../records/sheets.ts';
import { showExact } from '../exactMeasure.ts';
import { labelRecords } from '../labelPlaces.ts';
import { type FullImport, modelOf } from '../modelOf.ts';
import type { IssueLanguage } from '../writeIssue.ts';
import { correctSheets } from './correctSheets.ts';
import { labelCells, labelTexts } from './labelCells.ts';
import { proposeValues } from './proposeValues.ts';
import { uploadedRows } from './uploadedRows.ts';

/**
 * Numbers may arrive as text, since they are coerced: "20" becomes 20. Values out of range are
 * rejected rather than clamped, so a limit of 0 or 101 fails. A search of blanks is trimmed to an
 * empty text, which means no filter.
 */
export const RowQuery = z.object({
  sheet: z.enum(sheetNames),
  offset: z.coerce.number().int().min(0).default(0),
  limit: z.coerce.number().int().min(1).max(100).default(20),
  row: z.coerce.number().int().optional(),
  search: z.string().trim().default(''),
});
type RowQuery = z.infer<typeof RowQuery>;

/**
 * Returns a page of a sheet's corrected rows, with suggestions for further corrections. The search also finds the
 * names of objects to which ids refer.
 */
export function describeRows(
  draft: FullImport,
  { sheet, offset, limit, row, search }: RowQuery,
  language: IssueLanguage,
): ExcelRowPage {
  const model = modelOf(draft, language);
  const sheets = correctSheets(draft.source.sheets, draft.changes);
  const labels = labelRecords(model);
  const labelled = (of: SheetRow) => labelCells(sheet, of, labels);
  // A cell matches by its own text or by the name of the object to which its id refers, so the
  // labels have to be made from the whole model before any row is filtered.
  const isSought = (candidate: SheetRow) =>
    containsText(
      labelled(candidate).flatMap(({ text, label }) => [text, label]),
      search,
    );
  const matches = search === '' ? sheets[sheet] : sheets[sheet].filter(isSought);
  // An offset of 20 and a limit of 20 give the matches at positions 20 to 39, and an offset past
  // the end gives an empty page. If a row number is given, offset and limit are ignored, but the
  // search still applies.
  const rows =
    row === undefined
      ? matches.slice(offset, offset + limit)
      : matches.filter((candidate) => candidate.row === row);
  // Row numbers never change, so a shown row whose number isn't in the upload must have been added
  // later.
  const uploaded = new Set(draft.source.sheets[sheet].map((known) => known.row));
  const letters = lettersOf(sheet);
  return {
    rows: rows.map((known) => showRow(sheet, known)),
    headers: Object.fromEntries(letters.map((letter) => [letter, columnAt(sheet, letter) ?? letter])),
    editableColumns: letters,
    corrections: listCorrections(draft, sheet, rows),
    suggestions: proposeValues(draft, sheets, sheet, rows, language),
    addedRows: rows.flatMap((shown) => (uploaded.has(shown.row) ? [] : { row: shown.row })),
    referenceLabels: labelTexts(rows.flatMap(labelled)),
    totalRows: matches.length,
  };
}

/** Lists the cells whose values differ from the original ones. */
function listCorrections(
  draft: FullImport,
  sheet: SheetName,
  rows: readonly SheetRow[],
): ExcelRowPage['corrections'] {
  const originals = uploadedRows(draft, sheet);
  return rows.flatMap((known) => {
    const { row, cells } = showRow(sheet, known);
    // A row without an original is compared with an empty one, so each of its filled cells is
    // listed with an empty original value.
    const { cells: first } = showRow(sheet, originals.get(row) ?? { row, cells: {} });
    // The columns of both versions are merged because a cleared cell is missing from the current
    // row. If column B held "x" and was cleared, it is still found, with an empty value and the
    // original "x".
    return Object.keys({ ...first, ...cells }).flatMap((column) => {
      const [value = '', originalValue = ''] = [cells[column], first[column]];
      return value === originalValue ? [] : { sheet, row, column, value, originalValue };
    });
  });
}

/** Returns the cells as users type them. */
function showRow(sheet: SheetName, { row, cells }: SheetRow): SheetRow {
  const shown = Object.entries(cells).map(([letter, text]) => [
    letter,
    showExact(columnAt(sheet, letter), text),
  ]);
  return { row, cells: Object.fromEntries(shown) };
}
