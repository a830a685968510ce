/*
 * Checks which values are suggested after a single cell of a sound sample workbook was changed.
 * Each test turns the changed sample into an import, takes the issues from its model and compares
 * the suggestions with the expected ones. The first two tests call suggestValues directly, and the
 * last goes through proposeValues, which also tries the values out.
 */
import { expect, test } from 'vitest';
import type { AnyColumn, SheetName } from '../../records/sheets.ts';
import { modelOf } from '../modelOf.ts';
import { changeCell } from '../samples/Concept.ts';
import { soundConcept } from '../samples/soundConcept.ts';
import { toImport } from '../samples/toImport.ts';
import { proposeValues } from './proposeValues.ts';
import { suggestValues } from './suggestValues.ts';

// Cases with an empty list matter as much as the others: "400 bis 420" names two lengths, so
// neither may be picked, whereas "ca. 420 m" leaves just one.
test.each<[sheet: SheetName, row: number, column: AnyColumn, written: string, values: readonly string[]]>([
  // Other rows refer to KVz-3, which no longer exists. But row 3, which has the same id, may be the wrong one.
  ['KVz', 4, 'KvzId', 'KVz-2', []],
  ['Cables', 6, 'CableId', '', ['K-5']],
  ['Cables', 4, 'RezizCount', '48F', ['48']],
  ['Cables', 4, 'RezizCount', '50 Fasern', []],
  ['Cables', 4, 'DesignLengthMeters', 'ca. 420 m', ['420']],
  ['Cables', 4, 'DesignLengthMeters', '400 bis 420', []],
  ['SpliceMap', 2, 'IncomingHkBd', 'HK-Bd 1', ['1']],
  ['KVz', 2, 'HaCount', 'ja', []],
  // Another tube has the position of fibres 13 to 24, but none has that of fibres 25 to 36.
  ['EVSSpliceMap', 2, 'FiberRange', '13–24', ['1–12']],
  ['EVSSpliceMap', 10, 'FiberRange', '25–36', []],
  ['EVSSpliceMap', 2, 'EvsNumber', '2', ['1']],
  ['EVSSpliceMap', 4, 'EvsNumber', '2', []],
  ['SpliceMap', 2, 'TargetKvzId', 'KVz-2', ['KVz-1']],
])(
  'suggests only certain values for %s, row %i, %s: "%s" can only mean %j',
  (sheet, row, column, written, values) => {
    const draft = toImport(changeCell(soundConcept, sheet, row, column, written));
    const { sheets } = draft.source;
    // All rows of the sheet are passed, so an empty list means that no row gets a suggestion, not
    // just the changed one.
    const suggestions = suggestValues(modelOf(draft, 'de').issues, sheets, sheet, sheets[sheet]);
    expect(suggestions.map(({ value }) => value)).toEqual(values);
  },
);

// The number is changed in the EVS sheet here, not in the splice rows that refer to it.
test('doesn’t suggest another EVS number for rows that agree with each other', () => {
  const draft = toImport(changeCell(soundConcept, 'EVS', 2, 'EvsNumber', 7));
  const { sheets } = draft.source;
  // Without this check, the empty list below could also mean that the change caused no issue at
  // all.
  expect(modelOf(draft, 'de').issues.map(({ code }) => code)).toContain('AMBIGUOUS_EVS_VALUE');
  expect(suggestValues(modelOf(draft, 'de').issues, sheets, 'EVSSpliceMap', sheets.EVSSpliceMap)).toEqual([]);
});

// Both spellings differ from a cable id only by a blank in place of the hyphen, so the outcome
// depends on what the rest of the workbook allows.
test.each([
  ['K 4', ['K-4']],
  // K-1 already has a connection.
  ['K 1', []],
])('suggests for the misspelt cable "%s": %j', (written, values) => {
  const draft = toImport(changeCell(soundConcept, 'Connections', 5, 'CableId', written));
  const { sheets } = draft.source;
  const proposed = proposeValues(draft, sheets, 'Connections', sheets.Connections, 'de');
  expect(proposed.map(({ value }) => value)).toEqual(values);
});
