import type { SheetName, SheetRow } from '../../records/sheets.ts';
import type { FullImport } from '../modelOf.ts';

/** The rows of a sheet as they first were, by number: in the uploaded file, or when somebody added them. */
export function uploadedRows(
  { source, changes }: FullImport,
  sheet: SheetName,
): ReadonlyMap<number, SheetRow> {
  const added = changes.flatMap((change) => (change.kind === 'WORKBOOK' ? change.edits.addedRows : []));
  const rows = [...source.sheets[sheet], ...added.filter((row) => row.sheet === sheet)];
  return new Map(rows.map((row) => [row.row, row]));
}
