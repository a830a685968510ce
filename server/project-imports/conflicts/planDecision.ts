/*
 * Turns a decision about a conflict into workbook edits and returns them without applying them to
 * the draft. Most decisions are handed to a helper that writes to one workbench, whose collected
 * edits are the result. Edited values take another path: `editCells` yields the edits, and the
 * workbench only gathers the changes that follow from them at the POP.
 */
import type { ImportIssue } from '../../../src/core/contracts/importModel.ts';
import type { ConflictDecision } from '../../../src/core/contracts/importWorkbook.ts';
import type { WorkbookEdits } from '../../records/workbookChanges.ts';
import type { FullImport } from '../modelOf.ts';
import { copyWith } from '../workbook/correctImport.ts';
import { editCells } from '../workbook/correctRows.ts';
import { Workbench } from '../workbook/Workbench.ts';
import type { IssueLanguage } from '../writeIssue.ts';
import { assignPositions } from './assignPositions.ts';
import { confirmRows } from './confirmRows.ts';
import { describeConflicts } from './describeConflicts.ts';
import { followAtPop } from './followAtPop.ts';
import { keepInReserve } from './keepInReserve.ts';

export type DecisionOf<Kind extends ConflictDecision['actionKind']> = Extract<
  ConflictDecision,
  { actionKind: Kind }
>;

/** Returns the edits that carry out a decision about an issue. */
export function planDecision(
  draft: FullImport,
  decision: ConflictDecision,
  issue: ImportIssue,
  language: IssueLanguage,
): WorkbookEdits {
  const bench = new Workbench(draft, language);
  switch (decision.actionKind) {
    case 'CONFIRM_EXISTING':
      confirmRows(bench, decision);
      return bench.edits;
    case 'SET_RESERVE_NO_POP':
      keepInReserve(bench, decision, issue);
      return bench.edits;
    case 'ASSIGN_POP_SPLICE':
      assignPositions(bench, decision, describeConflicts(draft, language), issue);
      return bench.edits;
    case 'EDIT_VALUES': {
      const { edits } = editCells(draft, decision.edits);
      if (!decision.syncDependentPopEvs) return edits;
      // A row with several edited cells is listed several times, which does no harm, since
      // `followAtPop` collects its moves in maps.
      const spliceRows = edits.cells.flatMap(({ sheet, row }) => (sheet === 'SpliceMap' ? row : []));
      // `followAtPop` compares the tubes before and after the correction, so it needs both states:
      // `bench` still shows the draft, the second workbench a copy with the edits.
      followAtPop(bench, new Workbench(copyWith(draft, edits), language), spliceRows);
      // Merging the cells is enough, since `followAtPop` only sets cells of rows that exist and
      // adds none.
      return { ...edits, cells: [...edits.cells, ...bench.edits.cells] };
    }
    case 'DEFER_REVIEW':
      return bench.edits;
  }
}
