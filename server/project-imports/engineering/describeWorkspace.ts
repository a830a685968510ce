import type { EngineeringWorkspace } from '../../../src/core/contracts/engineeringWorkspace.ts';
import type { FullImport } from '../modelOf.ts';
import type { IssueLanguage } from '../writeIssue.ts';

/** The records that the engineering editors work on. */
export function describeWorkspace(_draft: FullImport, _language: IssueLanguage): EngineeringWorkspace {
  return {
    isUniversal: true,
    multiPopBlocked: false,
    ...{ pops: [], cables: [], muffes: [], kvzs: [], schachts: [], evsUnits: [], evsByCable: [] },
    reserves: { muffeLocal: [], popReserves: [], unassigned: [], activeSpliceCount: 0 },
  };
}
