import type { UnreadSheet, WorkbookContents } from '../records/projectImports.ts';
import type { Reading } from './Reading.ts';
import type { IssueLanguage } from './writeIssue.ts';

const hidden = { de: 'ausgeblendet', ru: 'скрыт' } as const;

/**
 * Reports sheets that weren't read. Warns if one looks like a sheet of the template: its author probably expects it
 * to be imported.
 */
export function checkSheets(
  reading: Reading,
  { unreadSheets }: Pick<WorkbookContents, 'unreadSheets'>,
  language: IssueLanguage,
): void {
  const nameSheet = ({ name, isHidden }: UnreadSheet) => (isHidden ? `${name} (${hidden[language]})` : name);
  for (const unread of unreadSheets) {
    const { name, model: sheet } = unread;
    if (sheet === null) continue;
    const values = { name: nameSheet(unread), sheet };
    // Leads the user from the issue to the sheet where the rows belong.
    const details = { sheet };
    reading.report({ severity: 'WARNING', code: 'SHEET_LEFT_OUT', otherSheet: name, values, details });
  }
  const others = unreadSheets.filter(({ model }) => model === null).map(nameSheet);
  if (others.length === 0) return;
  reading.report({ severity: 'INFO', code: 'SHEETS_UNREAD', values: { names: others.join(', ') } });
}
