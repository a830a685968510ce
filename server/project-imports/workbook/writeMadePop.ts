import type { ImportModel } from '../../../src/core/contracts/importModel.ts';
import { foldPopReviews } from '../foldPopReviews.ts';
import type { ImportChange } from '../ImportRecord.ts';
import { keyOf } from '../recordKeys.ts';
import { letterOf, type SheetRow, type Sheets } from '../sheets.ts';
import { referencedSheet } from './referencedSheet.ts';

/**
 * Gives the POP that the service made a row of its own once somebody has confirmed it, and names it wherever he has
 * linked it. Else the mended workbook would ask for all that again.
 */
export function writeMadePop(
  sheets: Sheets,
  { pops: [pop], sourceMeta }: ImportModel,
  changes: readonly ImportChange[],
): Sheets {
  if (!sourceMeta.popAutoCreated || pop?.recognitionStatus !== 'ADMIN_CONFIRMED') return sheets;
  const { links } = foldPopReviews(changes);
  const { designation, physicalType, address } = pop;
  const linkEnds = (row: SheetRow): SheetRow => {
    const cells = { ...row.cells };
    for (const column of ['FromId', 'ToId'] as const) {
      const letter = letterOf('Connections', column);
      const isLinked = links.has(keyOf('PoP', cells[letter]?.trim() ?? ''));
      if (isLinked && referencedSheet('Connections', column, row) === 'PoP') cells[letter] = designation;
    }
    return { ...row, cells };
  };
  return {
    ...sheets,
    PoP: [{ row: 2, cells: { A: designation, B: designation, C: physicalType, D: address, G: 'CONFIRMED' } }],
    Connections: sheets.Connections.map(linkEnds),
  };
}
