/*
 * Narrows down the values from suggestValues by applying them to the draft on trial and comparing
 * the issues before and after. A set of values passes only if compareIssues reports no obstacles
 * for it.
 */
import type { ExcelRowPage } from '../../../src/core/contracts/importWorkbook.ts';
import { groupBy } from '../../../src/core/display/groupBy.ts';
import type { SheetName, SheetRow, Sheets } from '../../records/sheets.ts';
import { compareIssues } from '../engineering/compareIssues.ts';
import { type FullImport, modelOf } from '../modelOf.ts';
import type { IssueLanguage } from '../writeIssue.ts';
import { tryEdits } from './correctImport.ts';
import { suggestValues } from './suggestValues.ts';

/** Suggests values for these rows. Tries them out first, and omits those that other rows contradict. */
export function proposeValues(
  draft: FullImport,
  sheets: Sheets,
  sheet: SheetName,
  rows: readonly SheetRow[],
  language: IssueLanguage,
): ExcelRowPage['suggestions'] {
  const { issues } = modelOf(draft, language);
  const suggestions = suggestValues(issues, sheets, sheet, rows);
  const fits = (values: typeof suggestions) => {
    const cells = values.map((value) => ({ sheet, ...value }));
    const edits = { cells, addedRows: [], removedRows: [] };
    return compareIssues(issues, tryEdits(draft, edits, language).issues, edits).obstacles.length === 0;
  };
  if (suggestions.length === 0 || fits(suggestions)) return suggestions;
  // If the whole set fails, equal values for the same column are tried as a group, so a
  // contradicted value takes down only its own group. A value suggested for two rows of one column
  // stands or falls for both.
  return [...groupBy(suggestions, ({ column, value }) => `${column} ${value}`).values()].filter(fits).flat();
}
