/*
 * Adds one row to a sound workbook, writes it with writeCorrected and reads it back, to check
 * which row numbers survive the round trip.
 */
import { expect, test } from 'vitest';
import { readWorkbook } from '../readWorkbook.ts';
import { soundConcept } from '../samples/soundConcept.ts';
import { toImport } from '../samples/toImport.ts';
import { writeCorrected } from './writeCorrected.ts';

// Beyond 20,000 the lines are packed: the rows 2, 3 and 4 are followed by 5.
test.each([
  ['keep their numbers', 9, 9],
  ['are written without gaps if one lies a million rows below', 1_048_576, 5],
])('corrected rows %s', async (_, row, written) => {
  const draft = toImport(soundConcept);
  const KVz = [...draft.source.sheets.KVz, { row, cells: { A: 'KVz-9' } }];
  const source = { ...draft.source, sheets: { ...draft.source.sheets, KVz } };
  const { sheets } = await readWorkbook(await writeCorrected({ ...draft, source }, 'de'));
  expect(sheets.KVz.map((line) => line.row)).toEqual([2, 3, 4, written]);
});
