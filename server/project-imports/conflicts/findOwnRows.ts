import type { ImportIssue } from '../../../src/core/contracts/importModel.ts';
import { placesOf } from '../findings.ts';
import type { Row } from '../Reading.ts';
import type { Workbench } from '../workbook/Workbench.ts';

/** Separates the rows that a conflict is about from the others, which may name the same tubes and be right. */
export function findOwnRows<Sheet extends 'SpliceMap' | 'EVSSpliceMap'>(
  bench: Workbench,
  sheet: Sheet,
  issue: ImportIssue,
): { readonly own: readonly Row<Sheet>[]; readonly others: readonly Row<Sheet>[] } {
  const numbers = new Set(placesOf(issue).flatMap((place) => (place.sheet === sheet ? place.row : [])));
  const rows = bench.rows(sheet);
  return {
    own: rows.filter(({ number }) => numbers.has(number)),
    others: rows.filter(({ number }) => !numbers.has(number)),
  };
}
