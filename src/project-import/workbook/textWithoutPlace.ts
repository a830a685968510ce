import type { ImportIssue } from '../../core/contracts/importModel.ts';
import { readIssueDetails } from './readIssueDetails.ts';

/** What an issue says, without the sheet, row and column that it begins with: for where it stands beside them. */
export function textWithoutPlace(issue: ImportIssue): string {
  const { sheet = '', field } = readIssueDetails(issue);
  const [place = '', ...text] = issue.message.split(`, ${field}: `);
  return text.length > 0 && place.includes(sheet) ? text.join(`, ${field}: `) : issue.message;
}
