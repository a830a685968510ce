import { eachSheet, lettersOf } from '../../records/sheets.ts';
import type { FullImport } from '../modelOf.ts';
import type { IssueLanguage } from '../writeIssue.ts';
import { writeWorkbook } from '../writeWorkbook.ts';
import { withoutEmptyRows } from './correctSheets.ts';
import { mendSheets } from './mendSheets.ts';

/**
 * Limits the empty rows in the file: a cell that was filled in by accident can lie a million rows below all others.
 */
const mostLines = 20_000;

/** Writes the corrected workbook. Rows keep their numbers, so that users find them in the same place. */
export function writeCorrected(draft: FullImport, language: IssueLanguage): Promise<Buffer> {
  const sheets = withoutEmptyRows(mendSheets(draft, language));
  const concept = eachSheet((sheet) => {
    const lines: string[][] = [];
    const isFar = sheets[sheet].some(({ row }) => row > mostLines);
    for (const { row, cells } of sheets[sheet]) {
      lines[isFar ? lines.length : row - 2] = lettersOf(sheet).map((letter) => cells[letter] ?? '');
    }
    return Array.from(lines, (line = []) => line);
  });
  return writeWorkbook(concept, language);
}
