import type { ImportIssue } from '../../core/contracts/importModel.ts';
import { locateIssueSource, type SourceLocation } from './locateIssueSource.ts';
import { readIssueDetails } from './readIssueDetails.ts';
import type { SheetList } from './sheetNames.ts';
import { textWithoutPlace } from './textWithoutPlace.ts';

/** Something that is wrong with a cell. */
export interface CellProblem {
  readonly text: string;
  /** It names a record that its sheet lacks. */
  readonly isLost: boolean;
}

/** What is wrong with a cell. */
export function explainCell(
  issues: readonly ImportIssue[],
  sheets: SheetList,
  { sheet, row, column }: SourceLocation,
): readonly CellProblem[] {
  if (row === undefined || column === undefined) return [];
  return issues.flatMap((issue) => {
    const { rows } = readIssueDetails(issue);
    const place = locateIssueSource(issue, sheets);
    const isHere = place.sheet === sheet && place.column === column && (rows ?? [place.row]).includes(row);
    if (!isHere) return [];
    return { text: textWithoutPlace(issue), isLost: issue.code.endsWith('REFERENCE_NOT_FOUND') };
  });
}
