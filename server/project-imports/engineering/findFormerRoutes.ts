/*
 * Replays the recorded workbook changes over the source's connection rows, in their given order,
 * keeping for each row number the cells as they stood before a change touched its ends. Those kept
 * rows are then labelled as "from → to". The route reader is exported so that other code can label
 * any connection row alike.
 */
import type { ImportCableEnd } from '../../../src/core/contracts/importModel.ts';
import { letterOf, type SheetRow } from '../../records/sheets.ts';
import type { FullImport } from '../modelOf.ts';
import { type Row, readRow } from '../Reading.ts';
import { keyOf } from '../recordKeys.ts';
import type { Survey } from '../Survey.ts';

const endLetters = (['FromType', 'FromId', 'ToType', 'ToId'] as const).map((column) =>
  letterOf('Connections', column),
);

/**
 * Returns the routes that cables had before their ends were last corrected, by the row number of the connection.
 */
export function findFormerRoutes(
  { labelOf }: Survey,
  { source, changes }: FullImport,
): ReadonlyMap<number, string> {
  const rows = new Map(source.sheets.Connections.map((row) => [row.row, row]));
  const former = new Map<number, SheetRow>();
  for (const change of changes) {
    if (change.kind !== 'WORKBOOK') continue;
    for (const row of change.edits.addedRows) if (row.sheet === 'Connections') rows.set(row.row, row);
    const cells = change.edits.cells.filter(({ sheet }) => sheet === 'Connections');
    // Taken after this change's added rows but before its cells, so a change of both FromType and
    // FromId yields the route before either, not a half-corrected one.
    const before = new Map(cells.map(({ row }) => [row, rows.get(row)]));
    for (const { row, column, value } of cells) {
      const first = before.get(row);
      // A later change replaces the entry: if one change corrects FromId and the next ToId, the
      // route between the two remains.
      if (first && endLetters.includes(column)) former.set(row, first);
      rows.set(row, { row, cells: { ...rows.get(row)?.cells, [column]: value } });
    }
  }
  return new Map([...former].map(([number, row]) => [number, labelRoute(row, labelOf)]));
}

function labelRoute(given: SheetRow, labelOf: Survey['labelOf']): string {
  const { from, to } = readRoute(readRow('Connections', given), labelOf);
  return `${from} → ${to}`;
}

/** Returns the names of the two ends in a connection's row. */
export function readRoute(row: Row<'Connections'>, labelOf: Survey['labelOf']) {
  const label = (type: 'FromType' | 'ToType', id: 'FromId' | 'ToId') =>
    row.text(id) === '' ? '—' : labelOf(endOf(row.text(type), row.text(id)));
  return { from: label('FromType', 'FromId'), to: label('ToType', 'ToId') };
}

function endOf(type: string, id: string): ImportCableEnd {
  // Case is ignored here, and any other type, even an empty one, counts as a POP.
  if (type.toUpperCase() === 'MUFFE') return { kind: 'MUFFE', key: keyOf('Muffe', id) };
  if (type.toUpperCase() === 'KVZ') return { kind: 'KVZ', key: keyOf('KVz', id) };
  return { kind: 'POP', key: keyOf('PoP', id) };
}
