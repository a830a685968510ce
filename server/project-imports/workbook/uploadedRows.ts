import type { SheetName, SheetRow } from '../../records/sheets.ts';
import type { FullImport } from '../modelOf.ts';

/** Returns the original rows of a sheet by number: as uploaded, or as a user first added them. */
export function uploadedRows(
  { source, changes }: FullImport,
  sheet: SheetName,
): ReadonlyMap<number, SheetRow> {
  const added = changes.flatMap((change) => (change.kind === 'WORKBOOK' ? change.edits.addedRows : []));
  const rows = [...source.sheets[sheet], ...added.filter((row) => row.sheet === sheet)];
  return new Map(rows.map((row) => [row.row, row]));
}
