/*
 * Splices the chosen tubes in two stages: `checkAssignments` examines the whole choice, then each
 * tube gets a row and `placeTube` is called for it. A choice that fails these checks is refused
 * before any row is touched.
 */
import type { ImportIssue } from '../../../src/core/contracts/importModel.ts';
import type { ConflictSet } from '../../../src/core/contracts/importWorkbook.ts';
import { placeTube } from '../engineering/assignEvs.ts';
import { findIds } from '../workbook/recordIds.ts';
import type { Workbench } from '../workbook/Workbench.ts';
import { checkAssignments } from './checkAssignments.ts';
import { findOwnRows } from './findOwnRows.ts';
import type { DecisionOf } from './planDecision.ts';

/**
 * Splices the tubes of a conflict onto free positions. Reuses the conflict's rows, even if they named other tubes.
 */
export function assignPositions(
  bench: Workbench,
  { assignments, confirmUnverifiedEvsChange }: DecisionOf<'ASSIGN_POP_SPLICE'>,
  conflicts: ConflictSet,
  issue: ImportIssue,
): void {
  const idOf = findIds(bench.model);
  const popsByEvs = new Map(bench.model.evsUnits.map(({ key, popKey }) => [idOf(key), idOf(popKey)]));
  const byCable = checkAssignments(conflicts, popsByEvs, assignments, confirmUnverifiedEvsChange === true);
  const chosen = [...byCable].flatMap(([cableId, own]) => {
    const id = bench.record('Cables', cableId).text('CableId');
    return own.map((assignment) => ({ id, assignment }));
  });
  const { own, others } = findOwnRows(bench, 'EVSSpliceMap', issue);
  const names = (row: (typeof own)[number], { id, assignment }: (typeof chosen)[number]) =>
    row.text('CableId') === id && Number(row.text('HkBd')) === assignment.hkBd;
  // Rows of the conflict that name none of the chosen tubes are free for reuse.
  const spare = own.filter((row) => !chosen.some((one) => names(row, one)));
  for (const one of chosen) {
    // A row that already names the tube comes first. If the conflict has rows for tubes 3 and 9 of
    // a cable, and 3 and 4 are chosen, tube 4 takes over the row of 9.
    const row = own.find((known) => names(known, one)) ?? spare.shift();
    // Without an own or spare row, a row outside the conflict that already names the tube is used,
    // so that the tube isn't entered twice.
    placeTube(bench, row ?? others.find((known) => names(known, one)), one.id, one.assignment);
  }
}
