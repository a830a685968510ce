import { toSearchText } from '../../src/core/display/toSearchText.ts';
import type { SheetName, SheetRow } from '../records/sheets.ts';

/** The sheets whose rows others name by the id in their first column, and how the keys of their records begin. */
const kinds = {
  PoP: 'pop',
  Schacht: 'schacht',
  KVz: 'kvz',
  Muffe: 'muffe',
  Cables: 'cable',
  EVS: 'evs',
} as const satisfies Partial<Record<SheetName, string>>;
export type RecordSheet = keyof typeof kinds;

/** "muffe:M-1" for the row with the MuffeId "M-1". */
export function keyOf(sheet: RecordSheet, id: string): string {
  return `${kinds[sheet]}:${id}`;
}

/** Letters that look the same on a German and on a Russian keyboard. */
const twins = new Map([...'АВЕКМНОРСТУХ'].map((letter, at) => [letter, 'ABEKMHOPCTYX'.charAt(at)]));

/** Two ids that people can't tell apart have this in common. */
export function toSameId(id: string): string {
  return toSearchText(id)
    .toUpperCase()
    .replace(/\p{Script=Cyrillic}/gu, (letter) => twins.get(letter) ?? letter);
}

type IdFault =
  | { readonly code: 'VALUE_MISSING' }
  /** With the number of the row that has it, too. */
  | { readonly code: 'VALUE_REPEATED'; readonly first: number };

export interface RecordKeys {
  readonly byRow: ReadonlyMap<number, string>;
  readonly known: ReadonlySet<string>;
  /** Why a row's key isn't made of its id. */
  readonly faults: ReadonlyMap<number, IdFault>;
}

/** The keys of a sheet's records. A row whose id is missing or taken gets one of its own all the same. */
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
