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
const withLocal = (change: object): EngineeringReserves => ({
  ...reserves,
  muffeLocal: local ? [{ ...local, ...change }] : [],
});
const convertLocal: ReserveWish = { kind: 'convert', id: 'SpliceMap-4' };
const convertAtPop: ReserveWish = { kind: 'convert', id: 'EVSSpliceMap-4' };
const toActive = { kind: 'UPDATE_RESERVE_STATUS', row: 4, targetMode: 'CONVERT_TO_ACTIVE' };
const onto = { ...toActive, sheet: 'SpliceMap', incomingCableId: 'Cables-2', outgoingCableId: 'Cables-2' };

test.each<[string, ReserveWish, Partial<ConversionFields>, EngineeringReserves, object | string]>([
  [
    'all that are undecided, on a sheet that is known',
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
    'one that is confirmed',
    { kind: 'confirm', id: 'SpliceMap-5' },
    {},
    reserves,
    { kind: 'UPDATE_RESERVE_STATUS', sheet: 'SpliceMap', row: 5, targetMode: 'CONFIRM_RESERVE' },
  ],
  ['a tube onto another', convertLocal, {}, reserves, { ...onto, incomingHkBd: 1, outgoingBd: 3 }],
  [
    'a tube without numbers',
    convertLocal,
    { incomingHkBd: '' },
    withLocal({ tubeNumber: null }),
    { ...onto, incomingHkBd: 0, outgoingBd: 1 },
  ],
  [
    'a tube onto a position',
    convertAtPop,
    { evsNumber: '5', cassetteNumber: 2 },
    reserves,
    { ...toActive, sheet: 'EVSSpliceMap', evsNumber: 5, cassetteNumber: 2, positionCode: 'A' },
  ],
  ['no unreadable tube', convertLocal, { incomingHkBd: '1x' }, reserves, 'validation'],
  ['no unreadable EVS', convertAtPop, { evsNumber: '1,5' }, reserves, 'validation'],
  [
    'none that has gone',
    convertLocal,
    {},
    withLocal({ id: 'SpliceMap-7' }),
    'projectImport.errors.REVIEW_REVISION_STALE',
  ],
])('sends %s', (_case, wish, typed, known, action) => {
  expect(describeReserveAction(wish, known, { ...beginConversion(testWorkspace), ...typed })).toEqual(action);
});

test('fills the form for splicing a reserve with EVS 1 if the POP has no EVS', () => {
  expect(beginConversion({ ...testWorkspace, evsUnits: [] }).evsNumber).toBe('1');
});
