/*
 * Puts together everything that the review panels need from one draft in the user's language. The
 * model, the workspace and the task groups are all derived from that same draft, so the metrics,
 * the tasks and the version belong to one state. The history is drawn from the draft's own list of
 * changes, and user records serve only to name who made them.
 */
import type {
  EngineeringHistoryEntry,
  EngineeringReview,
  GroupSeverity,
} from '../../../src/core/contracts/engineeringReview.ts';
import { writeSentence } from '../../records/writeSentence.ts';
import type { Records } from '../../Store.ts';
import { countPlans } from '../countPlans.ts';
import { hashModel } from '../describeSession.ts';
import { type FullImport, modelOf } from '../modelOf.ts';
import { countErrors } from '../workbook/correctImport.ts';
import type { IssueLanguage } from '../writeIssue.ts';
import { describeWorkspace } from './describeWorkspace.ts';
import { findGroups } from './findGroups.ts';
import { lastAction } from './undoAction.ts';

/** Returns the current engineering review of an import for its panels. */
export function describeReview(
  records: Pick<Records, 'users'>,
  draft: FullImport,
  language: IssueLanguage,
): EngineeringReview {
  const model = modelOf(draft, language);
  const workspace = describeWorkspace(draft, language);
  const { muffeReserves, popReserves } = countPlans(model);
  // Takes issues and misnamed out of each group, so that the review doesn't carry them. The groups
  // keep their texts and all other fields.
  const groups = findGroups(draft, language).map(({ issues: _, misnamed: __, ...group }) => group);
  // Counts the groups, not the issues within them: a group with five issues adds 1.
  const count = (wanted: GroupSeverity) => groups.filter(({ severity }) => severity === wanted).length;
  // Undefined if there is nothing to undo. The summary below then stays undefined too, because &&
  // stops before the sentence is written.
  const undoable = lastAction(draft);
  // Only errors in the model keep canApply from being true; groups that merely call for a review
  // have no influence on it.
  return {
    version: draft.version,
    modelHash: hashModel(model),
    projectName: model.project.name,
    locality: model.project.locality,
    canApply: countErrors(model) === 0,
    canUndo: undoable !== undefined,
    lastUndoSummary: undoable && writeSentence(language, undoable.summary),
    metrics: {
      objectsCount: model.pops.length + model.schachts.length + model.muffes.length + model.kvzs.length,
      cablesCount: model.cables.length,
      activeSplicesCount: workspace.reserves.activeSpliceCount,
      reservesCount: muffeReserves + popReserves,
      blockerCount: count('BLOCKER'),
      reviewRequiredCount: count('REVIEW_REQUIRED'),
      infoCount: count('INFO'),
    },
    groups,
    history: describeActions(records, draft, language),
    workspace,
  };
}

/** Lists the changes made in this review, newest first. */
function describeActions(
  { users }: Pick<Records, 'users'>,
  { changes }: FullImport,
  language: IssueLanguage,
): EngineeringHistoryEntry[] {
  // reverse() works in place, but flatMap has already made a new array, so the draft's changes
  // keep their order.
  return changes
    .flatMap((change): EngineeringHistoryEntry[] => {
      if (change.kind !== 'WORKBOOK' || change.panel !== 'ENGINEERING') return [];
      // If the user isn't found in the records, the entry is still listed, without a name.
      const { userId, at, summary, objectLabel, version, errorCounts } = change;
      return [
        {
          id: `${version}`,
          summary: writeSentence(language, summary),
          timestamp: at,
          objectLabel: objectLabel ?? '',
          version,
          previousErrorCount: errorCounts.before,
          nextErrorCount: errorCounts.after,
          actorName: users.get(userId)?.name,
        },
      ];
    })
    .reverse();
}
