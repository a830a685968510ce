import type { EngineeringGroup } from '../../../src/core/contracts/engineeringReview.ts';
import type { ImportIssue } from '../../../src/core/contracts/importModel.ts';
import { groupBy } from '../../../src/core/display/groupBy.ts';
import type { RowPlace } from '../../records/workbookChanges.ts';
import { letterIn, placesOf } from '../findings.ts';
import { sortNumbers } from '../listNumbers.ts';
import type { Survey } from '../Survey.ts';

/** Where a task stands in the workbook. */
export function traceSource(survey: Survey, issues: readonly ImportIssue[]): EngineeringGroup['sourceTrace'] {
  const cells = issues.flatMap((issue) => {
    const letter = letterIn(issue);
    return [...placesOf(issue), ...listRivals(issue)].map((place) => ({
      ...place,
      text: letter ? survey.textAt(place, letter) : '',
    }));
  });
  return [...groupBy(cells, ({ sheet }) => sheet)].map(([sheet, own]) => ({
    sheet,
    rows: sortNumbers(own.map(({ row }) => row)),
    rawValues: [...new Set(own.flatMap(({ text }) => text || []))],
  }));
}

/** The row that may as well have the wrong id as the one that an issue is about. */
function listRivals(issue: ImportIssue): RowPlace[] {
  const { rivalRow } = issue.details ?? {};
  return typeof rivalRow === 'number' ? placesOf(issue).map(({ sheet }) => ({ sheet, row: rivalRow })) : [];
}
