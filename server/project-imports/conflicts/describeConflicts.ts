import type { ConflictSet } from '../../../src/core/contracts/importWorkbook.ts';
import type { FullImport } from '../modelOf.ts';
import type { IssueLanguage } from '../writeIssue.ts';

/** What somebody has to decide about an imported workbook, and what there is to decide with. */
export function describeConflicts(_draft: FullImport, _language: IssueLanguage): ConflictSet {
  return {
    isUniversal: true,
    multiPopBlocked: false,
    detectedPops: [],
    summary: { totalConflicts: 0, freeEvsSlotCount: 0 },
    conflicts: [],
    freeEvsSlots: [],
    cablesCatalog: [],
  };
}
