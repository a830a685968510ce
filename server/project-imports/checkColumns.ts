/*
 * Compares the columns found in a workbook with those of the template, sheet by sheet, and reports
 * the differences on the reading. Unknown columns are told once for each sheet, repeated ones for
 * each affected row. Nothing is returned or corrected.
 */
import type { WorkbookContents } from '../records/projectImports.ts';
import { type ColumnOf, type SheetName, sheetColumns, sheetNames } from '../records/sheets.ts';
import type { Reading } from './Reading.ts';

/** Reports columns that weren't read, or perhaps not as their author intended. */
export function checkColumns(reading: Reading, workbook: WorkbookContents): void {
  for (const sheet of sheetNames) {
    checkNames(reading, sheet, workbook);
    checkRepeated(reading, sheet, workbook);
  }
}

/**
 * Reports columns that the template doesn't have. Warns if the sheet also lacks columns: only their names may
 * differ.
 */
function checkNames(
  reading: Reading,
  sheet: SheetName,
  { missingColumns, unknownColumns }: WorkbookContents,
): void {
  // An empty array vanishes in flatMap, so this filters by sheet and picks the name in one pass.
  const missing = missingColumns.flatMap((place) => (place.sheet === sheet ? place.column : []));
  const unknown = unknownColumns.flatMap((place) => (place.sheet === sheet ? place.header : []));
  // Missing columns alone aren't reported here; they only raise the severity. One unknown header
  // is an INFO on a complete sheet, but a WARNING if a column is missing too.
  if (unknown.length === 0) return;
  const values = { sheet, missing: missing.join(', '), unknown: unknown.join(', ') };
  const finding = { lackingSheet: sheet, values } as const;
  if (missing.length > 0) reading.report({ severity: 'WARNING', code: 'COLUMNS_UNKNOWN', ...finding });
  else reading.report({ severity: 'INFO', code: 'COLUMNS_UNREAD', ...finding });
}

function checkRepeated<Sheet extends SheetName>(
  reading: Reading,
  sheet: Sheet,
  { repeatedColumns }: WorkbookContents,
): void {
  const columns: readonly ColumnOf<Sheet>[] = sheetColumns[sheet];
  for (const repeated of repeatedColumns.filter((place) => place.sheet === sheet)) {
    // Looking the name up gives it the column type of this sheet. A name that the sheet doesn't
    // have becomes undefined, and the finding then has no column.
    const column = columns.find((known) => known === repeated.column);
    const rows = new Set(repeated.rows);
    for (const row of reading.rows(sheet)) {
      // Goes by the rows of the reading, so a listed row that isn't among them is passed over.
      if (!rows.has(row.number)) continue;
      reading.report({ severity: 'WARNING', code: 'COLUMN_REPEATED', row, column, cause: column });
    }
  }
}
