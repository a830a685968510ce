import type { ExcelRow, ExcelRowPage } from '../../core/contracts/importWorkbook.ts';
import { type SheetName, UNIVERSAL_SHEET_NAMES } from './sheetNames.ts';

/** A column that holds ids; where another column says of what, it has to say one of these words. */
interface IdColumn {
  readonly header: string;
  readonly type?: string;
}

const ends: readonly IdColumn[] = [
  { header: 'FromId', type: 'FromType' },
  { header: 'ToId', type: 'ToType' },
];

/** Which sheets name the rows of a sheet by the ids in its first column. */
export const idColumns: {
  readonly [Sheet in SheetName]?: readonly (readonly [SheetName, readonly IdColumn[]])[];
} = {
  PoP: [['Connections', ends]],
  Schacht: [['Muffe', [{ header: 'SchachtId' }]]],
  KVz: [
    ['Connections', ends],
    ['SpliceMap', [{ header: 'TargetKvzId' }]],
  ],
  Muffe: [
    ['Connections', ends],
    ['SpliceMap', [{ header: 'MuffeId' }]],
  ],
  Cables: [
    ['Connections', [{ header: 'CableId' }]],
    ['SpliceMap', [{ header: 'IncomingCableId' }, { header: 'OutgoingCableId' }]],
    ['EVSSpliceMap', [{ header: 'CableId' }]],
  ],
  EVS: [['EVSSpliceMap', [{ header: 'EvsId' }]]],
};

const wordsOfSheet: { readonly [Sheet in SheetName]?: readonly string[] } = {
  PoP: ['pop', 'mfg'],
  KVz: ['kvz'],
  Muffe: ['muffe'],
};

/** What a row holds, by the header of the column. */
export function cellsOf({ cells }: ExcelRow, headers: ExcelRowPage['headers']): ReadonlyMap<string, string> {
  return new Map(Object.entries(headers).map(([letter, name]) => [name, (cells[letter] ?? '').trim()]));
}

/** Whether a cell names the record of a sheet that has this id. */
export function namesRecord(
  sheet: SheetName,
  { header, type }: IdColumn,
  cells: ReadonlyMap<string, string>,
  id: string,
): boolean {
  const isOfSheet = type === undefined || wordsOfSheet[sheet]?.includes(cells.get(type)?.toLowerCase() ?? '');
  return isOfSheet === true && cells.get(header) === id;
}

/** The record that a cell names by its id, and the sheet where that has to stand. */
export function recordNamedIn(
  sheet: SheetName,
  header: string,
  cells: ReadonlyMap<string, string>,
): { readonly sheet: SheetName; readonly id: string } | undefined {
  const id = cells.get(header) ?? '';
  const target = UNIVERSAL_SHEET_NAMES.find((candidate) =>
    idColumns[candidate]?.some(
      ([name, columns]) =>
        name === sheet &&
        columns.some((column) => column.header === header && namesRecord(candidate, column, cells, id)),
    ),
  );
  return target === undefined || id === '' ? undefined : { sheet: target, id };
}
