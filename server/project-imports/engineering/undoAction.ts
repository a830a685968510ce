import type { Change } from '../../Change.ts';
import { Refusal } from '../../Refusal.ts';
import type { WorkbookChange } from '../../records/workbookChanges.ts';
import { writeSentence } from '../../records/writeSentence.ts';
import { dropLastChange } from '../changeImport.ts';
import type { FullImport } from '../modelOf.ts';
import type { IssueLanguage } from '../writeIssue.ts';

/** Returns the change that can be undone: the import's last one, if it was made in the engineering review. */
export function lastAction({ status, changes }: FullImport): WorkbookChange | undefined {
  const last = changes.at(-1);
  const isOpen = status !== 'APPLIED' && status !== 'CANCELLED';
  return isOpen && last?.kind === 'WORKBOOK' && last.panel === 'ENGINEERING' ? last : undefined;
}

/** Undoes the last action, and returns the sentence that describes it. */
export function undoAction(draft: FullImport, change: Change, language: IssueLanguage): string {
  const last = lastAction(draft);
  if (last === undefined) {
    throw new Refusal(
      409,
      'NOTHING_TO_UNDO',
      undefined,
      writeSentence(language, { code: 'NOTHING_TO_UNDO' }),
    );
  }
  dropLastChange(draft, change);
  return writeSentence(language, last.summary);
}
