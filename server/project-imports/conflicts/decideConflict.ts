/*
 * Turns a decision about one conflict into edits and applies them only if a trial shows that
 * nothing stands in the way. The issue is looked up by its finding id, the edits are planned, and
 * `tryEdits` returns the model they would lead to. Its issues are compared with those from before,
 * and obstacles end in a refusal. `correctImport` comes last, so a decision refused by the steps
 * before it isn't recorded.
 */
import type { ImportIssue, ImportModel } from '../../../src/core/contracts/importModel.ts';
import type { ConflictDecision, RevalidationResult } from '../../../src/core/contracts/importWorkbook.ts';
import type { Change } from '../../Change.ts';
import { found, Refusal } from '../../Refusal.ts';
import { compareIssues } from '../engineering/compareIssues.ts';
import { explainObstacles } from '../engineering/explainIssues.ts';
import { findMistakes } from '../engineering/findMistakes.ts';
import { findingId, placesOf, ruleOf } from '../findings.ts';
import { type FullImport, modelOf } from '../modelOf.ts';
import { isSplicePlace } from '../Tube.ts';
import { copyWith, correctImport, countErrors, tryEdits } from '../workbook/correctImport.ts';
import { protectConfirmedPop } from '../workbook/correctRows.ts';
import { planOrRefuse, reject } from '../workbook/planOrRefuse.ts';
import type { IssueLanguage } from '../writeIssue.ts';
import { planDecision } from './planDecision.ts';

/** Carries out a decision about a conflict, and returns how the import's issues have changed. */
export function decideConflict(
  draft: FullImport,
  change: Change,
  decision: ConflictDecision,
  language: IssueLanguage,
): RevalidationResult {
  const { conflictId, actionKind, objectLabel, reason } = decision;
  const { issues } = modelOf(draft, language);
  const issue = found(issues.find((known) => findingId(known) === conflictId));
  // The rule names the kinds of decisions for this sort of issue. `describeConflicts` narrows that
  // list further by cable and tubes.
  if (!ruleOf(issue).decisions.includes(actionKind)) throw new Refusal(400, 'VALIDATION_ERROR');
  const edits = planOrRefuse(() => planDecision(draft, decision, issue, language), language);
  protectConfirmedPop(draft, edits, language);
  const after = tryEdits(draft, edits, language);
  const { obstacles, open, resolvedCount } = compareIssues(issues, after.issues, edits);
  // The same issue can be in both lists. The set keeps it from being explained twice.
  const inTheWay = [...new Set([...obstacles, ...findUnsettled(after, issue, actionKind)])];
  if (inTheWay.length > 0) {
    // The obstacles belong to the state after the edits, so they are explained with a copy that
    // contains them, not with the unchanged draft.
    throw reject(explainObstacles(copyWith(draft, edits), inTheWay, language).join(' · '));
  }
  correctImport(draft, change, language, {
    ...{ panel: 'CONFLICTS', action: actionKind, objectLabel, reason, edits },
    summary: { code: 'CONFLICT_DECIDED', values: { object: objectLabel } },
    deferred: actionKind === 'DEFER_REVIEW' ? [conflictId] : [],
  });
  const errorCount = countErrors(after);
  return {
    canApply: errorCount === 0,
    resolvedErrorsCount: resolvedCount,
    errorCount,
    warningCount: after.issues.filter(({ severity }) => severity === 'WARNING').length,
    newErrorsCount: open.length,
  };
}

/**
 * Returns the mistakes that remain in a conflict after a decision that should resolve all of it. Single cells can
 * be corrected one by one, so those corrections aren't checked.
 */
function findUnsettled(
  after: ImportModel,
  issue: ImportIssue,
  actionKind: ConflictDecision['actionKind'],
): ImportIssue[] {
  // A deferred conflict stays open on purpose, so its own issue must not count as an obstacle.
  if (actionKind === 'EDIT_VALUES' || actionKind === 'DEFER_REVIEW') return [];
  const splices = placesOf(issue).filter(isSplicePlace);
  const isLeft = (known: ImportIssue) => findingId(known) === findingId(issue);
  // Looks for what is left in two ways: mistakes in the conflict's splice rows, which may be
  // others than the original one, and the original issue itself, recognized by its finding id.
  return [...findMistakes(after, splices), ...after.issues.filter(isLeft)];
}
