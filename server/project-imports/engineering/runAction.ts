/*
 * Turns an engineering action into a correction of the draft, and either reports its impact or
 * carries it out. Both ways share planCorrection, which collects the edits on a new workbench, and
 * measureImpact, so a preview and a run follow the same rules. If an action can't be planned,
 * Impossible is thrown: checkAction turns it into a result, while runAction refuses. Only
 * runAction goes on to correctImport.
 */
import type { EngineeringAction } from '../../../src/core/contracts/engineeringActions.ts';
import type { ActionImpact } from '../../../src/core/contracts/engineeringReview.ts';
import type { Change } from '../../Change.ts';
import type { RowPlace } from '../../records/workbookChanges.ts';
import { writeSentence } from '../../records/writeSentence.ts';
import { findingId, placesOf } from '../findings.ts';
import type { FullImport } from '../modelOf.ts';
import { type Correction, correctImport } from '../workbook/correctImport.ts';
import { planOrRefuse, reject } from '../workbook/planOrRefuse.ts';
import { Impossible, Workbench } from '../workbook/Workbench.ts';
import type { IssueLanguage } from '../writeIssue.ts';
import { confirmGroup } from './confirmGroup.ts';
import { findGroups } from './findGroups.ts';
import { describeImpossible, measureImpact } from './measureImpact.ts';
import { nameObject } from './nameObject.ts';
import { askForChange, planAction } from './planAction.ts';

/** Returns what an action would change. */
export function checkAction(
  draft: FullImport,
  action: EngineeringAction,
  language: IssueLanguage,
): ActionImpact {
  try {
    const correction = planCorrection(draft, action, language);
    return measureImpact(draft, correction, listAskedRows(draft, action, language), language);
  } catch (error) {
    // Only Impossible is an answer for the user. Any other error is passed on rather than shown as
    // an invalid action.
    if (!(error instanceof Impossible)) throw error;
    return describeImpossible([writeSentence(language, error.sentence)], language);
  }
}

/** Carries out an action, and returns what it changed. */
export function runAction(
  draft: FullImport,
  change: Change,
  action: EngineeringAction,
  language: IssueLanguage,
): ActionImpact {
  // Plans afresh from the current draft, so a run doesn't depend on an earlier call of
  // checkAction.
  const correction = planOrRefuse(() => planCorrection(draft, action, language), language);
  const impact = measureImpact(draft, correction, listAskedRows(draft, action, language), language);
  if (!impact.valid) throw reject(impact.validationErrors.join(' · '));
  // An action without the field confirmOverwrite counts as unconfirmed, so it is refused as soon
  // as it touches confirmed assignments.
  const isConfirmed = 'confirmOverwrite' in action && action.confirmOverwrite;
  if (impact.touchesConfirmedAssignments && !isConfirmed) {
    throw reject(writeSentence(language, { code: 'OVERWRITE_UNCONFIRMED' }));
  }
  // The draft is corrected only after both refusals above, so a refused action doesn't get this
  // far.
  correctImport(draft, change, language, correction);
  return impact;
}

function planCorrection(draft: FullImport, action: EngineeringAction, language: IssueLanguage): Correction {
  const bench = new Workbench(draft, language);
  // The reason and the deferred findings are defaults that only deferring a group replaces.
  const correction = { panel: 'ENGINEERING', action: action.kind, reason: null, deferred: [] } as const;
  if (action.kind !== 'CONFIRM_REVIEW_GROUP' && action.kind !== 'DEFER_GROUP') {
    const summary = planAction(bench, action);
    // Can only be asked once planAction has filled the workbench.
    if (bench.isUntouched) throw new Impossible(askForChange(bench, action));
    const objectLabel = nameObject(draft, action, language);
    return { ...correction, objectLabel, summary, edits: bench.edits };
  }
  // Groups are found anew in the draft, so an id that the user saw earlier may no longer exist.
  const group = findGroups(draft, language).find(({ id }) => id === action.groupId);
  if (group === undefined) throw new Impossible({ code: 'GROUP_GONE' });
  const objectLabel = group.objectRef.label;
  if (action.kind === 'CONFIRM_REVIEW_GROUP') {
    // The order of the properties matters: confirmGroup works on the workbench before its edits
    // are read.
    return { ...correction, objectLabel, summary: confirmGroup(bench, group), edits: bench.edits };
  }
  // Nothing was written to the workbench here. Deferring only records the reason and the ids of
  // the findings, so it skips the test for an untouched workbench.
  return {
    ...correction,
    objectLabel,
    summary: { code: 'GROUP_DEFERRED', values: { object: objectLabel } },
    reason: action.reason,
    edits: bench.edits,
    deferred: group.issues.map(findingId),
  };
}

/**
 * Lists the rows that an action should resolve. Mistakes that remain in them are reported, even in rows it doesn't
 * change.
 */
function listAskedRows(draft: FullImport, action: EngineeringAction, language: IssueLanguage): RowPlace[] {
  switch (action.kind) {
    case 'CONFIRM_REVIEW_GROUP': {
      const group = findGroups(draft, language).find(({ id }) => id === action.groupId);
      // The fallback is for the type: both callers run planCorrection first, which already throws
      // if the group is gone.
      return group?.issues.flatMap(placesOf) ?? [];
    }
    case 'CONFIRM_RESERVES_BULK':
      return action.rows;
    case 'UPDATE_MUFFE_SPLICES':
      return action.updates.map(({ row }) => ({ sheet: 'SpliceMap', row }));
    default:
      return [];
  }
}
