import { z } from 'zod';
import type { AllowedEditor } from '../../src/core/contracts/engineeringReview.ts';
import type { ImportIssue } from '../../src/core/contracts/importModel.ts';
import type { DecisionKind } from '../../src/core/contracts/importWorkbook.ts';
import { sheetNames } from './sheets.ts';
import type { RowPlace } from './workbook/WorkbookChange.ts';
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

/** All rows that an issue is about. */
export function placesOf({ lineage, details }: ImportIssue): RowPlace[] {
  const sheet = sheetNames.find((name) => name === lineage?.sheet);
  if (sheet === undefined) return [];
  const rows: readonly unknown[] = Array.isArray(details?.rows) ? details.rows : [lineage?.rowNumber];
  return rows.flatMap((row) => (typeof row === 'number' ? { sheet, row } : []));
}

/** Whether nothing is wrong: somebody only has to say that it's right. */
export function needsConfirmation({ details }: ImportIssue): boolean {
  return details?.field === 'ReviewStatus';
}

const LooseTubes = z.object({
  scope: z.enum(['MUFFE', 'POP']),
  tubes: z.array(z.int()),
  cableKey: z.string(),
});
export type LooseTubes = Readonly<z.infer<typeof LooseTubes>>;

/** The tubes of a cable that an issue says nothing is decided about. */
export function looseTubesOf({ code, details }: ImportIssue): LooseTubes | undefined {
  return code === 'UNALLOCATED_TUBE' ? LooseTubes.parse(details) : undefined;
}
