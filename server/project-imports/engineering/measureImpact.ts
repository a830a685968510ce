import type { ActionImpact } from '../../../src/core/contracts/engineeringReview.ts';
import type { WorkbookChange } from '../../records/workbookChanges.ts';
import { writeSentence } from '../../records/writeSentence.ts';
import { type FullImport, modelOf } from '../modelOf.ts';
import { surveyOf } from '../Survey.ts';
import { copyWith } from '../workbook/correctImport.ts';
import { correctSheets } from '../workbook/correctSheets.ts';
import type { IssueLanguage } from '../writeIssue.ts';
import { compareIssues } from './compareIssues.ts';
import { countAffected } from './countAffected.ts';
import { describeEdits } from './describeEdits.ts';
import { findGroups } from './findGroups.ts';
import { overwritesConfirmed } from './overwritesConfirmed.ts';

const MOST_LINES = 30;

/** What edits would change about an import: the difference between it and a copy that has them. */
export function measureImpact(
  draft: FullImport,
  { edits, summary }: Pick<WorkbookChange, 'edits' | 'summary'>,
  language: IssueLanguage,
): ActionImpact {
  const copy = copyWith(draft, edits);
  const [before, after] = [modelOf(draft, language), modelOf(copy, language)];
  const sheets = correctSheets(draft.source.sheets, draft.changes);
  const { obstacles, open } = compareIssues(before.issues, after.issues, edits);
  const openTexts = open.map(({ message: issue }) =>
    writeSentence(language, { code: 'OPEN_AFTERWARDS', values: { issue } }),
  );
  const blockersLeft = new Set(listBlockers(copy, language));
  return {
    summary: writeSentence(language, summary),
    details: [
      ...shorten(describeEdits(draft, copy, edits, language), language),
      ...shorten(openTexts, language),
    ],
    valid: obstacles.length === 0,
    validationErrors: obstacles.map(({ message }) => message),
    touchesConfirmedAssignments: overwritesConfirmed(sheets, before, after, edits),
    ...countAffected(surveyOf(draft, language), surveyOf(copy, language), edits),
    resolvedBlockers: listBlockers(draft, language).filter((id) => !blockersLeft.has(id)).length,
  };
}

function listBlockers(draft: FullImport, language: IssueLanguage): string[] {
  const groups = findGroups(draft, language);
  return groups.filter(({ severity }) => severity === 'BLOCKER').map(({ id }) => id);
}

/** A cable has up to thousands of tubes. */
function shorten(lines: readonly string[], language: IssueLanguage): string[] {
  const count = lines.length - MOST_LINES;
  if (count <= 0) return [...lines];
  return [
    ...lines.slice(0, MOST_LINES),
    writeSentence(language, { code: 'FURTHER_LINES', values: { count } }),
  ];
}
