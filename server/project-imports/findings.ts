import type { AllowedEditor } from '../../src/core/contracts/engineeringReview.ts';
import type { ImportIssue } from '../../src/core/contracts/importModel.ts';
import type { DecisionKind } from '../../src/core/contracts/importWorkbook.ts';
import type { IssueCode } from './writeIssue.ts';

export type ConflictCategory =
  | 'EVS_ALLOCATION_CONFLICT'
  | 'SPLICE_REVIEW_CONFLICT'
  | 'EVS_SLOT_DUPLICATE'
  | 'UNASSIGNED_RESERVE_REVIEW'
  | 'HOUSE_DROP_REVIEW'
  | 'MULTI_POP_BLOCKED'
  | 'POP_MISMATCH'
  | 'TOPOLOGY_INCOMPLETE';

/** What the panels make of a finding: the list of issues, the conflicts and the tasks are three views of the same. */
export interface FindingRule {
  readonly category: ConflictCategory;
  /** The type of its task, which is the stem of its texts too. */
  readonly group: string;
  readonly editor: AllowedEditor;
  readonly decisions: readonly DecisionKind[];
  /** Kinds of actions that the task offers at once. */
  readonly actions: readonly string[];
}

const generic: FindingRule = {
  category: 'TOPOLOGY_INCOMPLETE',
  group: 'GENERIC',
  editor: 'OBJECT_EDITOR',
  decisions: ['EDIT_VALUES', 'DEFER_REVIEW'],
  actions: ['DEFER_GROUP'],
};

const rules: Partial<Record<IssueCode, FindingRule>> = {};

export function ruleOf({ code }: ImportIssue): FindingRule {
  return rules[code as IssueCode] ?? generic;
}

/** Names a finding for as long as it is there: in every panel, whatever else changes. */
export function findingId({ code, objectKey = '', lineage, details }: ImportIssue): string {
  return [code, lineage?.sourceKey ?? objectKey, details?.field ?? ''].join(' ');
}
