/*
 * Decides whether an action touches work that a user has already confirmed, either by editing its
 * cells or through side effects of other edits.
 */
import type { ImportModel } from '../../../src/core/contracts/importModel.ts';
import { letterOf, type Sheets } from '../../records/sheets.ts';
import type { WorkbookEdits } from '../../records/workbookChanges.ts';
import { readRows } from '../Reading.ts';

const spliceSheets = ['SpliceMap', 'EVSSpliceMap'] as const;
/** Columns that don't affect the splices themselves. */
const remarks = new Set(
  spliceSheets.flatMap((sheet) =>
    (['Note', 'ReviewStatus'] as const).map((column) => `${sheet} ${letterOf(sheet, column)}`),
  ),
);

/** Whether edits change splices that a user has confirmed, or make them invalid. */
export function overwritesConfirmed(
  sheets: Sheets,
  before: ImportModel,
  after: ImportModel,
  { cells }: WorkbookEdits,
): boolean {
  // Needs the sheets as they were before the edits, since an edit may itself change the review
  // status.
  const confirmed = new Set(
    spliceSheets.flatMap((sheet) =>
      readRows(sheets, sheet)
        .filter((row) => row.text('ReviewStatus').toUpperCase() === 'CONFIRMED')
        .map((row) => `${sheet}!${row.number}`),
    ),
  );
  const left = new Set(listSplicedRows(after));
  // The first check catches confirmed rows that were valid and no longer are, even if none of
  // their cells changed. The second catches direct edits, except to notes and the status.
  return (
    listSplicedRows(before).some((row) => confirmed.has(row) && !left.has(row)) ||
    cells.some(
      ({ sheet, row, column }) => confirmed.has(`${sheet}!${row}`) && !remarks.has(`${sheet} ${column}`),
    )
  );
}

/** Lists the rows of all valid splices and reserves. */
function listSplicedRows({ muffePlans, popPlans }: ImportModel): string[] {
  // Unresolved assignments count too, so a row that merely moves between the lists of a plan isn't
  // lost.
  return [
    ...muffePlans.flatMap(({ assignments, reserves }) => [...assignments, ...reserves]),
    ...popPlans.flatMap((plan) => [...plan.assignments, ...plan.unresolvedAssignments, ...plan.reserves]),
  ].map(({ lineage }) => lineage.sourceKey);
}
