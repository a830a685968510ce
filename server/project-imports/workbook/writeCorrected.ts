import { eachSheet, lettersOf } from '../../records/sheets.ts';
import type { FullImport } from '../modelOf.ts';
import type { IssueLanguage } from '../writeIssue.ts';
import { writeWorkbook } from '../writeWorkbook.ts';
import { withoutEmptyRows } from './correctSheets.ts';
import { mendSheets } from './mendSheets.ts';

/** A cell that somebody lost can lie a million rows below all others. */
const mostLines = 20_000;

/** The workbook as mended. Its rows keep their numbers, so that they are found again where they were. */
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
