import { expect, it } from 'vitest';
import { chooseReserves } from './chooseReserves.ts';
import { numbersTo } from './rangeFixtures.ts';

const tubes = numbersTo(300).map((number) => ({ id: `tube ${number}`, number }));

it('returns the chosen tubes in the order entered, up to the limit of one request', () => {
  expect(chooseReserves(tubes, '3, 1-2').map(({ number }) => number)).toEqual([3, 1, 2]);
  expect(chooseReserves(tubes, '1-256')).toHaveLength(256);
  expect(() => chooseReserves(tubes, '1-257')).toThrow('INVALID_RANGE');
});

it.each([
  ['a number without a tube', tubes.filter(({ number }) => number !== 2), 'GROUP_OCCUPIED'],
  [
    'a tube in use',
    [{ id: 'taken', number: 2, allocation: 'ASSIGNED' } as const, ...tubes],
    'GROUP_OCCUPIED',
  ],
  ['a cable without tubes', [], 'INVALID_RANGE'],
])('refuses to reserve a range because of %s', (_what, known, fault) => {
  expect(() => chooseReserves(known, '1-3')).toThrow(fault);
});
