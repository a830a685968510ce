/*
 * Works out what an action would do without touching the import. The edits go into a copy, and
 * models of the draft and the copy are compared. New obstacles end the work early with a refusal;
 * otherwise the result combines the edits in words, the mistakes that remain, the counts of
 * affected objects and the number of blocking tasks that disappear.
 */
import type { ActionImpact } from '../../../src/core/contracts/engineeringReview.ts';
import type { ImportIssue } from '../../../src/core/contracts/importModel.ts';
import type { RowPlace, WorkbookChange } from '../../records/workbookChanges.ts';
import { type Sentence, writeSentence } from '../../records/writeSentence.ts';
import { type FullImport, modelOf } from '../modelOf.ts';
import { surveyOf } from '../Survey.ts';
import { copyWith } from '../workbook/correctImport.ts';
import { correctSheets } from '../workbook/correctSheets.ts';
import type { IssueLanguage } from '../writeIssue.ts';
import { askForSizes } from './askForSizes.ts';
import { compareIssues } from './compareIssues.ts';
import { countAffected } from './countAffected.ts';
import { describeEdits, listEditedRows } from './describeEdits.ts';
import { explainIssues, explainObstacles } from './explainIssues.ts';
import { findGroups } from './findGroups.ts';
import { findMistakes } from './findMistakes.ts';
import { overwritesConfirmed } from './overwritesConfirmed.ts';
import { writeShortly } from './writeShortly.ts';

/**
 * Applies to the edits and to the remaining work separately, so a long list of one doesn't use up
 * the lines of the other.
 */
const MOST_LINES = 30;
/** Number of lines that a phone shows at once. */
const SHORT_VIEW = 5;

/**
 * Returns what edits would change about an import, by comparing the import with an edited copy. Includes the
 * mistakes that remain in the edited rows and in those that the action should resolve.
 */
export function measureImpact(
  draft: FullImport,
  { edits, summary }: Pick<WorkbookChange, 'edits' | 'summary'>,
  askedRows: readonly RowPlace[],
  language: IssueLanguage,
): ActionImpact {
  const copy = copyWith(draft, edits);
  const [before, after] = [modelOf(draft, language), modelOf(copy, language)];
  // The sheets with the earlier changes but without the new edits. The questions about sizes and
  // about confirmed splices both need this state.
  const sheets = correctSheets(draft.source.sheets, draft.changes);
  const { obstacles, open } = compareIssues(before.issues, after.issues, edits);
  // An obstacle makes the whole action impossible, so neither edits nor counts are reported. The
  // reasons are explained from the copy, since they arise only there.
  if (obstacles.length > 0) {
    return describeImpossible(explainObstacles(copy, obstacles, language), language);
  }
  const mistakes = findMistakes(after, [...askedRows, ...listEditedRows(edits)]);
  // The set compares objects by identity, so a finding from both lists is told once only if both
  // hold the same object of the `after` model.
  const left = [...new Set([...mistakes, ...open])];
  const say = (sentence: Sentence) => writeSentence(language, sentence);
  const told = writeShortly(describeEdits(draft, copy, edits, language), MOST_LINES, String, language);
  const explain = explainIssues(copy, language);
  const tell = (issue: ImportIssue) => say({ code: 'OPEN_AFTERWARDS', values: { issue: explain(issue) } });
  const still = writeShortly(left, MOST_LINES, tell, language);
  const blockersLeft = new Set(listBlockers(copy, language));
  // Two edits and two open findings make 4 lines, fewer than 5, so the edits come first; with
  // three edits, the open findings do. `resolvedBlockers` counts tasks, not findings: a task that
  // loses one of three findings but still blocks counts as 0, and new blocking tasks aren't
  // subtracted.
  return {
    summary: say(summary),
    details: [
      ...askForSizes(sheets, edits, before.cables).map(say),
      // In a long list, remaining work comes first, so that the user doesn't miss it.
      ...(told.length + still.length < SHORT_VIEW ? [...told, ...still] : [...still, ...told]),
    ],
    valid: true,
    validationErrors: [],
    touchesConfirmedAssignments: overwritesConfirmed(sheets, before, after, edits),
    ...countAffected(surveyOf(draft, language), surveyOf(copy, language), edits),
    resolvedBlockers: listBlockers(draft, language).filter((id) => !blockersLeft.has(id)).length,
  };
}

/** The impact of an impossible action: nothing would change. */
export function describeImpossible(reasons: readonly string[], language: IssueLanguage): ActionImpact {
  return {
    summary: writeSentence(language, { code: 'ACTION_IMPOSSIBLE' }),
    details: [],
    valid: false,
    validationErrors: [...reasons],
    touchesConfirmedAssignments: false,
    affectedCables: 0,
    affectedEvsAssignments: 0,
    affectedPopSplices: 0,
    affectedMuffeSplices: 0,
    affectedReserves: 0,
    resolvedBlockers: 0,
  };
}

/**
 * The ids must stay the same between draft and copy, because the caller matches tasks by them. A
 * task that remains with a lower severity is missing from the list and so counts as resolved.
 */
function listBlockers(draft: FullImport, language: IssueLanguage): string[] {
  const groups = findGroups(draft, language);
  return groups.filter(({ severity }) => severity === 'BLOCKER').map(({ id }) => id);
}
