/*
 * Checks the action that results from each wish for a reserve: keeping all, confirming one or
 * converting one. The conversion cases start from the form's initial values and overlay what the
 * user typed. Invalid input and a reserve that is gone are expected to give a text key instead of
 * an action.
 */
import { expect, test } from 'vitest';
import type { EngineeringReserves } from '../../../core/contracts/engineeringWorkspace.ts';
import { testWorkspace } from '../reviewFixtures.ts';
import {
  beginConversion,
  type ConversionFields,
  describeReserveAction,
  type ReserveWish,
} from './describeReserve.ts';

const { reserves } = testWorkspace;
const [local] = reserves.muffeLocal;
const [open] = reserves.unassigned;
/**
 * Swaps the local reserves for a single changed copy of the first one, and leaves the other groups
 * as they are.
 */
const withLocal = (change: object): EngineeringReserves => ({
  ...reserves,
  muffeLocal: local ? [{ ...local, ...change }] : [],
});
const convertLocal: ReserveWish = { kind: 'convert', id: 'SpliceMap-4' };
const convertAtPop: ReserveWish = { kind: 'convert', id: 'EVSSpliceMap-4' };
const toActive = { kind: 'UPDATE_RESERVE_STATUS', row: 4, targetMode: 'CONVERT_TO_ACTIVE' };
/**
 * The incoming and the outgoing cable are the same here, because the form's initial choice is
 * expected to be the cable of the reserve itself.
 */
const onto = { ...toActive, sheet: 'SpliceMap', incomingCableId: 'Cables-2', outgoingCableId: 'Cables-2' };

// In the first case, the copy on the sheet "Cables" is expected to be sent as "SpliceMap" with its
// row 9 unchanged. For the tube without a number, the blank HK-Bd becomes 0 and the outgoing tube
// becomes 1. "1,5" is refused because an EVS number has to be whole.
test.each<[string, ReserveWish, Partial<ConversionFields>, EngineeringReserves, object | string]>([
  [
    'all undecided reserves, with a known sheet',
    { kind: 'keepAll' },
    {},
    { ...reserves, unassigned: open ? [open, { ...open, sheet: 'Cables', row: 9 }] : [] },
    {
      kind: 'CONFIRM_RESERVES_BULK',
      rows: [
        { sheet: 'SpliceMap', row: 5 },
        { sheet: 'SpliceMap', row: 9 },
      ],
    },
  ],
  [
    'the confirmation of a reserve',
    { kind: 'confirm', id: 'SpliceMap-5' },
    {},
    reserves,
    { kind: 'UPDATE_RESERVE_STATUS', sheet: 'SpliceMap', row: 5, targetMode: 'CONFIRM_RESERVE' },
  ],
  ['a splice onto another tube', convertLocal, {}, reserves, { ...onto, incomingHkBd: 1, outgoingBd: 3 }],
  [
    'a splice of a tube without a number',
    convertLocal,
    { incomingHkBd: '' },
    withLocal({ tubeNumber: null }),
    { ...onto, incomingHkBd: 0, outgoingBd: 1 },
  ],
  [
    'a splice onto an EVS position',
    convertAtPop,
    { evsNumber: '5', cassetteNumber: 2 },
    reserves,
    { ...toActive, sheet: 'EVSSpliceMap', evsNumber: 5, cassetteNumber: 2, positionCode: 'A' },
  ],
  ['no invalid tube number', convertLocal, { incomingHkBd: '1x' }, reserves, 'validation'],
  ['no invalid EVS number', convertAtPop, { evsNumber: '1,5' }, reserves, 'validation'],
  [
    'nothing for a reserve that no longer exists',
    convertLocal,
    {},
    withLocal({ id: 'SpliceMap-7' }),
    'projectImport.errors.REVIEW_REVISION_STALE',
  ],
])('sends %s', (_case, wish, typed, known, action) => {
  expect(describeReserveAction(wish, known, { ...beginConversion(testWorkspace), ...typed })).toEqual(action);
});

// The expected value is text, since the form keeps the EVS number as typed input until the action
// is built.
test('fills the form for splicing a reserve with EVS 1 if the POP has no EVS', () => {
  expect(beginConversion({ ...testWorkspace, evsUnits: [] }).evsNumber).toBe('1');
});
