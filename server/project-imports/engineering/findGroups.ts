import type { EngineeringGroup } from '../../../src/core/contracts/engineeringReview.ts';
import type { ImportIssue } from '../../../src/core/contracts/importModel.ts';
import type { FullImport } from '../modelOf.ts';
import type { IssueLanguage } from '../writeIssue.ts';

/** A task with the findings that it settles. `placesOf` tells their rows, `findingId` names them. */
export interface TaskGroup extends EngineeringGroup {
  readonly issues: readonly ImportIssue[];
}

/** The tasks of an import, in an order that leads through the work. */
export function findGroups(_draft: FullImport, _language: IssueLanguage): TaskGroup[] {
  return [];
}
