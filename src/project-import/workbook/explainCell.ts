/*
 * Picks out of all issues those that sit in one cell, by locating each in the workbook and
 * comparing sheet, column and row.
 */
import type { ImportIssue } from '../../core/contracts/importModel.ts';
import { locateIssueSource, type SourceLocation } from './locateIssueSource.ts';
import { readIssueDetails } from './readIssueDetails.ts';
import type { SheetList } from './sheetNames.ts';
import { textWithoutPlace } from './textWithoutPlace.ts';

/** Returns the messages of all issues in a cell. */
export function explainCell(
  issues: readonly ImportIssue[],
  sheets: SheetList,
  { sheet, row, column }: SourceLocation,
): readonly string[] {
  if (row === undefined || column === undefined) return [];
  return issues.flatMap((issue) => {
    const { rows } = readIssueDetails(issue);
    const place = locateIssueSource(issue, sheets);
    // The listed rows replace the located one: with rows [4, 9], the issue shows in both of these
    // rows.
    const isHere = place.sheet === sheet && place.column === column && (rows ?? [place.row]).includes(row);
    return isHere ? textWithoutPlace(issue) : [];
  });
}
