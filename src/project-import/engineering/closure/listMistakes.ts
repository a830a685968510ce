import type { ImportIssue } from '../../../core/contracts/importModel.ts';
import type { ImportSession } from '../../../core/contracts/projectImports.ts';
import { readIssueDetails } from '../../workbook/readIssueDetails.ts';
import { SPLICE_SHEET_NAMES } from '../../workbook/sheetNames.ts';

/** What is wrong in the splices of a workbook, by their rows. That one waits to be confirmed is no mistake. */
export function listMistakes({ errors }: Pick<ImportSession, 'errors'>): ReadonlyMap<number, string[]> {
  const mistakes = new Map<number, string[]>();
  for (const issue of errors) {
    const { sheet, row, field } = readIssueDetails(issue);
    const isSplice = SPLICE_SHEET_NAMES.includes(issue.lineage?.sheet ?? sheet);
    if (!isSplice || field === 'ReviewStatus') continue;
    const rows = listRows(issue) ?? [row ?? issue.lineage?.rowNumber];
    for (const number of rows) {
      if (typeof number === 'number') mistakes.set(number, [...(mistakes.get(number) ?? []), tell(issue)]);
    }
  }
  return mistakes;
}

/** One issue can be about many. */
function listRows({ details }: ImportIssue): readonly unknown[] | undefined {
  return Array.isArray(details?.rows) ? details.rows : undefined;
}

/** Without its place in the workbook: it stands beside its splice. */
function tell(issue: ImportIssue): string {
  const { sheet = '', field } = readIssueDetails(issue);
  const [start = '', ...others] = issue.message.split(`${field}: `);
  return others.length > 0 && start.includes(sheet) ? others.join(`${field}: `) : issue.message;
}
