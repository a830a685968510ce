import type { EngineeringGroup } from '../../../src/core/contracts/engineeringReview.ts';
import type { ImportIssue } from '../../../src/core/contracts/importModel.ts';
import { groupBy } from '../../../src/core/display/groupBy.ts';
import type { RowPlace } from '../../records/workbookChanges.ts';
import { letterIn, placesOf } from '../findings.ts';
import { sortNumbers } from '../listNumbers.ts';
import type { Survey } from '../Survey.ts';

/** Returns the rows of the workbook that a task is about, with their values. */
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

/** Returns the other row with the same id, which may just as well be the wrong one. */
function listRivals(issue: ImportIssue): RowPlace[] {
  const { rivalRow } = issue.details ?? {};
  return typeof rivalRow === 'number' ? placesOf(issue).map(({ sheet }) => ({ sheet, row: rivalRow })) : [];
}
