import type { ImportIssue } from '../../core/contracts/importModel.ts';
import { readIssueDetails } from './readIssueDetails.ts';

/** Returns an issue's message without the place at its start, for use where the place is already shown. */
export function textWithoutPlace(issue: ImportIssue): string {
  const { sheet = '', field } = readIssueDetails(issue);
  const [place = '', ...text] = issue.message.split(`, ${field}: `);
  return text.length > 0 && place.includes(sheet) ? text.join(`, ${field}: `) : issue.message;
}
