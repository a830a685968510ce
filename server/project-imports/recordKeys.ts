import { toSearchText } from '../../src/core/display/toSearchText.ts';
import type { SheetName, SheetRow } from '../records/sheets.ts';

/** Sheets whose rows are referred to by the id in their first column, with the prefixes of their record keys. */
const kinds = {
  PoP: 'pop',
  Schacht: 'schacht',
  KVz: 'kvz',
  Muffe: 'muffe',
  Cables: 'cable',
  EVS: 'evs',
} as const satisfies Partial<Record<SheetName, string>>;
export type RecordSheet = keyof typeof kinds;

/** Returns the key of a record: "muffe:M-1" for the row with the MuffeId "M-1". */
export function keyOf(sheet: RecordSheet, id: string): string {
  return `${kinds[sheet]}:${id}`;
}

/** Latin letters by the Cyrillic ones that look the same. */
const twins = new Map([...'АВЕКМНОРСТУХ'].map((letter, at) => [letter, 'ABEKMHOPCTYX'.charAt(at)]));

/** Normalizes an id, so that ids that look the same are equal. */
export function toSameId(id: string): string {
  return toSearchText(id)
    .toUpperCase()
    .replace(/\p{Script=Cyrillic}/gu, (letter) => twins.get(letter) ?? letter);
}

type IdFault =
  | { readonly code: 'VALUE_MISSING' }
  /** `first` is the number of the first row with this id. */
  | { readonly code: 'VALUE_REPEATED'; readonly first: number };

export interface RecordKeys {
  readonly byRow: ReadonlyMap<number, string>;
  readonly known: ReadonlySet<string>;
  /** Why the key of a row isn't made of its id alone, by row number. */
  readonly faults: ReadonlyMap<number, IdFault>;
}

/** Returns the keys of a sheet's records. A row whose id is missing or repeated gets a unique key as well. */
export function findKeys(sheet: RecordSheet, rows: readonly SheetRow[]): RecordKeys {
  const byRow = new Map<number, string>();
  const known = new Set<string>();
  const taken = new Map<string, number>();
  const faults = new Map<number, IdFault>();
  for (const { row, cells } of rows) {
    const id = cells.A?.trim() ?? '';
    const first = taken.get(toSameId(id));
    if (id === '') faults.set(row, { code: 'VALUE_MISSING' });
    else if (first !== undefined) faults.set(row, { code: 'VALUE_REPEATED', first });
    else taken.set(toSameId(id), row);
    const key = keyOf(sheet, faults.has(row) ? `${id}#${row}` : id);
    byRow.set(row, key);
    known.add(key);
  }
  return { byRow, known, faults };
}
