import type { ImportIssue } from '../../../src/core/contracts/importModel.ts';
import type { ConflictDecision, ConflictSet } from '../../../src/core/contracts/importWorkbook.ts';
import type { WorkbookEdits } from '../../records/workbookChanges.ts';
import { assignEvs } from '../engineering/assignEvs.ts';
import type { FullImport } from '../modelOf.ts';
import { copyWith } from '../workbook/correctImport.ts';
import { editCells } from '../workbook/correctRows.ts';
import { findIds } from '../workbook/recordIds.ts';
import { Workbench } from '../workbook/Workbench.ts';
import type { IssueLanguage } from '../writeIssue.ts';
import { checkAssignments } from './checkAssignments.ts';
import { confirmRows } from './confirmRows.ts';
import { describeConflicts } from './describeConflicts.ts';
import { followAtPop } from './followAtPop.ts';
import { keepInReserve } from './keepInReserve.ts';

export type DecisionOf<Kind extends ConflictDecision['actionKind']> = Extract<
  ConflictDecision,
  { actionKind: Kind }
>;

/** The edits that a decision about an issue means. */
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
      assignPositions(bench, decision, describeConflicts(draft, language));
      return bench.edits;
    case 'EDIT_VALUES': {
      const { edits } = editCells(draft, decision.edits);
      if (!decision.syncDependentPopEvs) return edits;
      const spliceRows = edits.cells.flatMap(({ sheet, row }) => (sheet === 'SpliceMap' ? row : []));
      followAtPop(bench, new Workbench(copyWith(draft, edits), language), spliceRows);
      return { ...edits, cells: [...edits.cells, ...bench.edits.cells] };
    }
    case 'DEFER_REVIEW':
      return bench.edits;
  }
}

function assignPositions(
  bench: Workbench,
  { assignments, confirmUnverifiedEvsChange }: DecisionOf<'ASSIGN_POP_SPLICE'>,
  conflicts: ConflictSet,
): void {
  const idOf = findIds(bench.model);
  const popsByEvs = new Map(bench.model.evsUnits.map(({ key, popKey }) => [idOf(key), idOf(popKey)]));
  for (const [cableId, own] of checkAssignments(
    conflicts,
    popsByEvs,
    assignments,
    confirmUnverifiedEvsChange === true,
  )) {
    assignEvs(bench, { kind: 'ASSIGN_EVS_BULK', confirmOverwrite: true, cableId, assignments: own });
  }
}
