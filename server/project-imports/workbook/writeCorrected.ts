import { eachSheet, lettersOf } from '../../records/sheets.ts';
import type { FullImport } from '../modelOf.ts';
import type { IssueLanguage } from '../writeIssue.ts';
import { writeWorkbook } from '../writeWorkbook.ts';
import { mendSheets } from './mendSheets.ts';

/** The workbook as mended. Its rows keep their numbers, so that they are found again where they were. */
export function writeCorrected(draft: FullImport, language: IssueLanguage): Promise<Buffer> {
  const sheets = mendSheets(draft, language);
  const concept = eachSheet((sheet) => {
    const lines: string[][] = [];
    for (const { row, cells } of sheets[sheet]) {
      lines[row - 2] = lettersOf(sheet).map((letter) => cells[letter] ?? '');
    }
    return Array.from(lines, (line = []) => line);
  });
  return writeWorkbook(concept, language);
}
