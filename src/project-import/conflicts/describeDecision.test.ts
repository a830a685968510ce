import { expect, test } from 'vitest';
import type { ConflictSet, DecisionKind, UniversalConflict } from '../../core/contracts/importWorkbook.ts';
import { testConflict, testConflicts } from './conflictFixtures.ts';
import {
  beginFields,
  beginSlotRows,
  type DecisionFields,
  describeDecision,
  type SlotRow,
  slotsByKey,
  takesOtherCablesSlot,
} from './describeDecision.ts';

const [first, second, ofOtherCable] = testConflicts.freeEvsSlots;
const [firstKey = '', secondKey = '', otherKey = ''] = slotsByKey(testConflicts).keys();

test.each<[string, Partial<UniversalConflict>, Partial<ConflictSet>, readonly Partial<SlotRow>[]]>([
  [
    'a row for each tube',
    {},
    {},
    [
      { tube: 3, hkBd: '3', spliceMapRow: 4, slot: firstKey, cableId: 'Cables-2', reserveStatus: 'ACTIVE' },
      { tube: 4, hkBd: '4', spliceMapRow: 5, slot: secondKey },
    ],
  ],
  [
    'HK-Bd 1 if no tube is known, and the first cable of the POP if no cable is known',
    { tubes: [], cableId: undefined, sourceRows: [] },
    {},
    [{ hkBd: '1', spliceMapRow: undefined, cableId: 'Cables-2' }],
  ],
  [
    'only one row for a tube that is listed twice',
    { tubes: [3, 3, 4], sourceRows: [4, 5, 6].map((row) => ({ sheet: 'SpliceMap', row, currentValue: '' })) },
    {},
    [
      { tube: 3, spliceMapRow: 4 },
      { tube: 4, spliceMapRow: 6, slot: secondKey },
    ],
  ],
  [
    'no position if there are too few free ones',
    { tubes: [1, 2, 3] },
    { freeEvsSlots: testConflicts.freeEvsSlots.slice(0, 2) },
    [{ slot: firstKey }, { slot: secondKey }, { slot: '', spliceMapRow: undefined }],
  ],
])('fills the form with %s', (_case, conflict, set, rows) => {
  expect(beginSlotRows({ ...testConflict, ...conflict }, { ...testConflicts, ...set })).toEqual(
    rows.map((row) => expect.objectContaining(row)),
  );
});

test.each([
  ['a position without a cable', firstKey, 'Cables-2', false],
  ['a position of the same cable', secondKey, 'Cables-2', false],
  ['a position of another cable', otherKey, 'Cables-2', true],
  ['a position, but no cable yet', otherKey, '', false],
  ['no position', '', 'Cables-2', false],
])('tells whether the chosen position belongs to another cable: %s', (_case, slot, cableId, isOther) => {
  const [row] = beginSlotRows(testConflict, testConflicts);
  expect(row && takesOtherCablesSlot([{ ...row, slot, cableId }], slotsByKey(testConflicts))).toBe(isOther);
});

interface Case {
  readonly kind: DecisionKind;
  readonly conflict?: Partial<UniversalConflict>;
  readonly fields?: Partial<DecisionFields>;
  /** Changes to the row of the first tube. */
  readonly row?: Partial<SlotRow>;
}
const describe = ({ kind, conflict, fields, row }: Case) => {
  const about = { ...testConflict, ...conflict };
  const [typed, ...others] = beginSlotRows(about, testConflicts);
  const rows = typed ? [{ ...typed, ...row }, ...others] : [];
  return describeDecision(
    kind,
    about,
    testConflicts,
    { ...beginFields(about), reason: ' geprüft ', ...fields },
    rows,
  );
};
const assigned = (slot = first) => ({
  popId: 'PoP-2',
  evsId: slot?.evsId,
  cassetteNumber: 2,
  rezizStart: slot?.rezizStart,
  rezizEnd: slot?.rezizEnd,
});

test.each<[string, Case, object]>([
  [
    'only rows below the headers',
    { kind: 'CONFIRM_EXISTING' },
    {
      targets: [
        { sheet: 'SpliceMap', row: 4, column: 'J' },
        { sheet: 'SpliceMap', row: 5 },
      ],
    },
  ],
  [
    'the tubes and their rows in the splice map',
    { kind: 'SET_RESERVE_NO_POP' },
    { spliceMapRows: [4, 5], cableId: 'Cables-2', tubes: [3, 4] },
  ],
  [
    'the chosen positions',
    { kind: 'ASSIGN_POP_SPLICE', row: { hkBd: '7' } },
    {
      assignments: [
        { ...assigned(), spliceMapRow: 4, cableId: 'Cables-2', hkBd: 7, reserveStatus: 'ACTIVE' },
        { ...assigned(second), spliceMapRow: 5, cableId: 'Cables-2', hkBd: 4, reserveStatus: 'ACTIVE' },
      ],
    },
  ],
  [
    'a confirmed position of another cable, with the POP of the project',
    { kind: 'ASSIGN_POP_SPLICE', row: { slot: otherKey }, fields: { isOtherCableConfirmed: true } },
    {
      assignments: [expect.objectContaining(assigned(ofOtherCable)), expect.anything()],
      confirmUnverifiedEvsChange: true,
    },
  ],
  [
    'the new value of a cell',
    { kind: 'EDIT_VALUES', fields: { value: 'CONFIRMED' } },
    {
      edits: [{ sheet: 'SpliceMap', row: 4, column: 'J', value: 'CONFIRMED' }],
      syncDependentPopEvs: true,
    },
  ],
  ['nothing but the reason', { kind: 'DEFER_REVIEW' }, {}],
])('sends a decision with %s', (_case, form, body) => {
  const common = { conflictId: 'conflict-1', objectLabel: 'M1 · HK 1', reason: 'geprüft' };
  expect(describe(form)).toEqual({ actionKind: form.kind, ...common, ...body });
});

test.each<[string, Case]>([
  ['reasonMinError', { kind: 'DEFER_REVIEW', fields: { reason: ' ab ' } }],
  [
    'noTargetRows',
    { kind: 'CONFIRM_EXISTING', conflict: { sourceRows: testConflict.sourceRows.slice(1, 2) } },
  ],
  ['missingCableOrTubes', { kind: 'SET_RESERVE_NO_POP', conflict: { cableId: undefined } }],
  ['missingCableOrTubes', { kind: 'SET_RESERVE_NO_POP', conflict: { tubes: [] } }],
  ['incompleteEvsSelection', { kind: 'ASSIGN_POP_SPLICE', row: { slot: 'taken|meanwhile' } }],
  ['incompleteEvsSelection', { kind: 'ASSIGN_POP_SPLICE', row: { hkBd: '1,5' } }],
  ['incompleteEvsSelection', { kind: 'ASSIGN_POP_SPLICE', row: { cableId: '' } }],
  ['incompleteEvsSelection', { kind: 'ASSIGN_POP_SPLICE', conflict: { suggestedReserveStatus: null } }],
  ['invalidEditTarget', { kind: 'EDIT_VALUES', fields: { row: '1' } }],
  ['invalidEditTarget', { kind: 'EDIT_VALUES', fields: { column: 'U' } }],
  ['invalidEditTarget', { kind: 'EDIT_VALUES', fields: { sheet: ' ' } }],
])('refuses an incomplete decision with the text %s', (text, form) => {
  expect(describe(form)).toBe(`projectImport.conflicts.${text}`);
});
