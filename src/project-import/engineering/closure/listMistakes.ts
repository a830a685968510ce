import type { ImportSession } from '../../../core/contracts/projectImports.ts';
import { readIssueDetails } from '../../workbook/readIssueDetails.ts';
import { SPLICE_SHEET_NAMES } from '../../workbook/sheetNames.ts';
import { textWithoutPlace } from '../../workbook/textWithoutPlace.ts';

/** Returns the errors in the workbook's splices by row. A splice that only needs to be confirmed isn't an error. */
export function listMistakes({ errors }: Pick<ImportSession, 'errors'>): ReadonlyMap<number, string[]> {
  const mistakes = new Map<number, string[]>();
  for (const issue of errors) {
    const { sheet = '', row = issue.lineage?.rowNumber, rows = [row], field } = readIssueDetails(issue);
    const isSplice = SPLICE_SHEET_NAMES.includes(issue.lineage?.sheet ?? sheet);
    if (!isSplice || field === 'ReviewStatus') continue;
    for (const number of rows) {
      if (number != null) mistakes.set(number, [...(mistakes.get(number) ?? []), textWithoutPlace(issue)]);
    }
  }
  return mistakes;
}
