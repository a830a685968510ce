/*
 * Tests that marks on a workbook end up as findings of the built model, with their severity and
 * the first sentence of the message.
 */
import { expect, test } from 'vitest';
import { buildModel } from './buildModel.ts';
import { toWorkbook } from './samples/Concept.ts';
import { soundConcept } from './samples/soundConcept.ts';

test('reports struck-through rows as one warning for each sheet, and all comments as one note', () => {
  const marks = {
    struckRows: [
      // Row 9 has no record.
      { sheet: 'KVz', rows: [4, 9] },
      { sheet: 'SpliceMap', rows: [3, 4, 5, 9] },
    ],
    comments: [
      { sheet: 'KVz', count: 3 },
      { sheet: 'Cables', count: 9 },
    ],
  } as const;
  // The marks are laid over a workbook that is otherwise sound.
  const { issues } = buildModel({ ...toWorkbook(soundConcept), ...marks }, [], 'de');
  const told = issues.filter(({ code }) => code === 'ROWS_STRUCK' || code === 'COMMENTS_UNREAD');
  // The counts 3 and 9 add up to a single note with 12. Row 9 is missing from the KVz text but
  // present for SpliceMap, where it has a record.
  expect(told.map(({ severity, message }) => `${severity} ${message.split('. ')[0]}`)).toEqual([
    expect.stringMatching(/^WARNING Blatt KVz, Zeile 4: /),
    'INFO Kommentare an Zellen: 12 (Blatt KVz, Cables)',
    expect.stringMatching(/^WARNING Blatt SpliceMap, Zeilen 3–5, 9: /),
  ]);
});
