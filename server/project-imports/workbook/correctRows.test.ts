/*
 * Follows a length from the typed text to the model, and from there through a written workbook
 * back to the model. Each edit goes through editCells or addRow, whose result correctImport adds
 * to the draft. The checks then compare the length that is read with the text that the rows still
 * show.
 */
import { describe, expect, test } from 'vitest';
import type { SheetRow } from '../../records/sheets.ts';
import { type FullImport, modelOf } from '../modelOf.ts';
import { readWorkbook } from '../readWorkbook.ts';
import { soundConcept } from '../samples/soundConcept.ts';
import { toImport } from '../samples/toImport.ts';
import { correctImport } from './correctImport.ts';
import { addRow, editCells } from './correctRows.ts';
import { describeRows } from './describeRows.ts';
import { writeCorrected } from './writeCorrected.ts';

const change = { userId: 'user-1', at: '2026-05-04T09:00:00.000Z', newId: () => 'id' };
const correction = { panel: 'ROWS', action: '', objectLabel: null, reason: null, deferred: [] } as const;

/** The sound concept with one more row below the cables. Empty texts stand for formulas without a stored result. */
function withCable(cells: SheetRow['cells']): FullImport {
  const draft = toImport(soundConcept);
  // Row 9 must match the row that `write` edits.
  const Cables = [...draft.source.sheets.Cables, { row: 9, cells }];
  return { ...draft, source: { ...draft.source, sheets: { ...draft.source.sheets, Cables } } };
}

/**
 * Changes the draft in place, so each call builds on the edits of the earlier ones.
 */
function write(draft: FullImport, cells: SheetRow['cells']): void {
  const typed = Object.entries(cells).map(([column, value]) => ({ sheet: 'Cables', row: 9, column, value }));
  correctImport(draft, change, 'de', { ...correction, ...editCells(draft, typed) });
}

describe('treats the comma in a length that the user types as a decimal one', () => {
  // Looks for ambiguous numbers in the whole workbook, so the sound concept itself must have none.
  // The length is taken from the last cable, which is the added one.
  const lengthOf = (draft: FullImport) => {
    const { cables, issues } = modelOf(draft, 'de');
    const isDoubtful = issues.some(({ code }) => code === 'NUMBER_AMBIGUOUS');
    return isDoubtful ? 'which?' : cables.at(-1)?.designLengthMeters;
  };
  const pageOf = (draft: FullImport, row: number) =>
    describeRows(draft, { sheet: 'Cables', offset: 0, limit: 20, row, search: '' }, 'de');

  // A typed comma is decimal and the model has whole metres, so "412,375" gives 412 and "1,420 m"
  // gives 1. A typed point stays ambiguous. Typing the same text as in the file still counts as a
  // decision.
  test.each<[uploaded: string, typed: readonly string[], length: number | string | undefined]>([
    ['412,375', [], 'which?'],
    ['412,375', ['412,375'], 412],
    ['412,375', ['412,375', '412,375'], 412],
    ['412,375', ['412375'], 412_375],
    ['1.420', ['1,420 m'], 1],
    ['1.420', ['412.375'], 'which?'],
    // Restored to its uploaded text, the cell is as ambiguous as before.
    ['1,420', ['1420', '1,420'], 'which?'],
    ['1,420', ['1420', '1,420', '1,420'], 1],
  ])('if the file contains "%s" and the user types %j', async (uploaded, typed, length) => {
    const draft = withCable({ A: 'K-9', B: 'VK 9', C: '12', J: uploaded });
    for (const J of typed) write(draft, { J });
    expect(lengthOf(draft)).toBe(length);
    const { rows } = pageOf(draft, 9);
    // The row shows the text as it was typed last, not the number read from it.
    expect(rows[0]?.cells.J).toBe(typed.at(-1) ?? uploaded);
    const { sheets } = await readWorkbook(await writeCorrected(draft, 'de'));
    // With the changes emptied, the length can only come from the written file, which must
    // therefore carry the user's decision itself.
    expect(lengthOf({ ...draft, source: { ...draft.source, sheets }, changes: [] })).toBe(length);
  });

  test('in a new row', () => {
    const draft = toImport(soundConcept);
    correctImport(draft, change, 'de', {
      ...correction,
      ...addRow(draft, 'Cables', { A: 'K-9', J: '412,375' }),
    });
    expect(lengthOf(draft)).toBe(412);
    // The typed text of an added row is shown unchanged, and it isn't listed as a correction.
    expect(pageOf(draft, 8)).toMatchObject({ rows: [{ cells: { J: '412,375' } }], corrections: [] });
  });
});
