/*
 * Turns the struck-through rows and comments found in a workbook into findings on the reading.
 * Struck rows are reported one by one with a common cause, comments as one note for the whole
 * workbook.
 */
import type { WorkbookContents } from '../records/projectImports.ts';
import type { SheetName } from '../records/sheets.ts';
import type { Reading } from './Reading.ts';

/** Reports marks of the planner that aren't part of a cell's text: struck-through rows and comments. */
export function checkMarks(
  reading: Reading,
  { struckRows = [], comments = [] }: Pick<WorkbookContents, 'struckRows' | 'comments'>,
): void {
  for (const { sheet, rows } of struckRows) checkStruck(reading, sheet, new Set(rows));
  const [first] = comments;
  if (first === undefined) return;
  const values = {
    count: comments.reduce((sum, { count }) => sum + count, 0),
    sheets: comments.map(({ sheet }) => sheet).join(', '),
  };
  // A finding takes one sheet, so the first with comments stands for all; the values name the
  // others.
  reading.report({ severity: 'INFO', code: 'COMMENTS_UNREAD', lackingSheet: first.sheet, values });
}

function checkStruck(reading: Reading, sheet: SheetName, struck: ReadonlySet<number>): void {
  // Struck rows without a record never come up here and stay unreported.
  for (const row of reading.rows(sheet)) {
    if (struck.has(row.number))
      reading.report({ severity: 'WARNING', code: 'ROWS_STRUCK', row, cause: 'struck' });
  }
}
