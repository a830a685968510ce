import type { ImportIssue } from '../../core/contracts/importModel.ts';
import { locateIssueSource, type SourceLocation } from './locateIssueSource.ts';
import { readIssueDetails } from './readIssueDetails.ts';
import type { SheetList } from './sheetNames.ts';

/** Something that is wrong with a cell. */
export interface CellProblem {
  readonly text: string;
  /** It names a record that its sheet lacks. */
  readonly isLost: boolean;
}

/** What is wrong with a cell, without the place that such a message begins with. */
export function explainCell(
  issues: readonly ImportIssue[],
  sheets: SheetList,
  { sheet, row, column }: SourceLocation,
): readonly CellProblem[] {
  if (row === undefined || column === undefined) return [];
  return issues.flatMap((issue) => {
    const { field, rows } = readIssueDetails(issue);
    const place = locateIssueSource(issue, sheets);
    const isHere = place.sheet === sheet && place.column === column && (rows ?? [place.row]).includes(row);
    if (!isHere) return [];
    const [start = '', ...text] = issue.message.split(`, ${field}: `);
    const hasPlace = start.includes(sheet) && text.length > 0;
    return {
      text: hasPlace ? text.join(`, ${field}: `) : issue.message,
      isLost: issue.code.endsWith('REFERENCE_NOT_FOUND'),
    };
  });
}
