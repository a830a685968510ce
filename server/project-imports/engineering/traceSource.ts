import type { EngineeringGroup } from '../../../src/core/contracts/engineeringReview.ts';
import type { ImportIssue } from '../../../src/core/contracts/importModel.ts';
import { groupBy } from '../../../src/core/display/groupBy.ts';
import { type SheetName, type Sheets, sheetNames } from '../../records/sheets.ts';
import type { RowPlace } from '../../records/workbookChanges.ts';
import { letterIn, placesOf } from '../findings.ts';
import { sortNumbers } from '../listNumbers.ts';
import type { Survey } from '../Survey.ts';
import { findLostId } from '../workbook/findLostId.ts';
import type { NamedIds } from '../workbook/listNamedIds.ts';
import { freeId } from './freeId.ts';
import type { Task } from './listTasks.ts';

type Trace = EngineeringGroup['sourceTrace'];

/** Where a task stands in the workbook. A sheet without rows is one that lacks some. */
export function traceSource(
  survey: Survey,
  { issues, misnamed }: Task,
  sheets: Sheets,
  named: NamedIds,
): Trace {
  const filled = traceRows(survey, issues);
  if (misnamed.length > 0) return filled;
  const missing = traceMissing(survey, issues, sheets, named);
  // No cell of a cabinet itself can say which cable leads to it.
  return issues[0]?.code === 'KVZ_WITHOUT_CABLE' ? [...missing, ...filled] : [...filled, ...missing];
}

function traceRows(survey: Survey, issues: readonly ImportIssue[]): Trace {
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

/** With the ids by which other rows name those that are missing, or with a free one. */
function traceMissing(
  survey: Survey,
  issues: readonly ImportIssue[],
  sheets: Sheets,
  named: NamedIds,
): Trace {
  const missing = issues.flatMap((issue): { sheet: SheetName; ids: readonly string[] }[] => {
    const lost = findLostId(sheets, issue);
    if (lost) return [{ sheet: lost.sheet, ids: [lost.id] }];
    if (issue.code === 'KVZ_WITHOUT_CABLE') return [{ sheet: 'Cables', ids: [freeId(survey, 'Cables')] }];
    const sheet = issue.code === 'SHEET_MISSING' && sheetNames.find((name) => name === issue.lineage?.sheet);
    return sheet ? [{ sheet, ids: [...named[sheet]] }] : [];
  });
  return [...groupBy(missing, ({ sheet }) => sheet)].map(([sheet, own]) => ({
    sheet,
    rows: [],
    rawValues: [...new Set(own.flatMap(({ ids }) => ids))],
  }));
}
