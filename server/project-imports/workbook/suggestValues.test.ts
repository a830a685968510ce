import { expect, test } from 'vitest';
import type { AnyColumn, SheetName } from '../../records/sheets.ts';
import { modelOf } from '../modelOf.ts';
import { changeCell } from '../samples/Concept.ts';
import { soundConcept } from '../samples/soundConcept.ts';
import { toImport } from '../samples/toImport.ts';
import { suggestValues } from './suggestValues.ts';

test.each<[sheet: SheetName, row: number, column: AnyColumn, written: string, values: readonly string[]]>([
  // Others name KVz-3, which is nowhere. But it may be row 3 that has it wrong.
  ['KVz', 4, 'KvzId', 'KVz-2', []],
  ['Cables', 6, 'CableId', '', ['K-5']],
  ['Cables', 4, 'RezizCount', '48F', ['48']],
  ['Cables', 4, 'RezizCount', '50 Fasern', []],
  ['Cables', 4, 'DesignLengthMeters', 'ca. 420 m', ['420']],
  ['Cables', 4, 'DesignLengthMeters', '400 bis 420', []],
  ['SpliceMap', 2, 'IncomingHkBd', 'HK-Bd 1', ['1']],
  ['KVz', 2, 'HaCount', 'ja', []],
])('%s, row %i, %s: "%s" can only mean %j', (sheet, row, column, written, values) => {
  const draft = toImport(changeCell(soundConcept, sheet, row, column, written));
  const { sheets } = draft.source;
  const suggestions = suggestValues(modelOf(draft, 'de').issues, sheets, sheet, sheets[sheet]);
  expect(suggestions.map(({ value }) => value)).toEqual(values);
});
