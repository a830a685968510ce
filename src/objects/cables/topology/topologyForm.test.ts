import { expect, it } from 'vitest';
import { makeCable } from '../../../editing/editingFixtures.ts';
import {
  chooseObject,
  chooseType,
  startTopology,
  swapSides,
  type TopologyValues,
  topologyContracts,
} from './topologyForm.ts';

const [muffeId, kvzId] = makeCable().ends.map(({ endpoint }) => endpoint.id);
const ductId = 'dddddddd-0000-4000-8000-000000000001';
const other = 'bbbbbbbb-0000-4000-8000-000000000007';
const start = startTopology(makeCable(), 'CORRECT');
const withDucts: TopologyValues = {
  ...start,
  a: { ...start.a, microductId: ductId },
  b: { ...start.b, microductId: ductId },
  orientationConfirmed: true,
};

it('clears the duct when the object at a cable’s end changes, and the confirmed orientation when the ends are swapped', () => {
  expect(chooseType('POP')).toEqual({ type: 'POP', id: '', microductId: null });
  expect(chooseObject(withDucts.a, other)).toEqual({ type: 'MUFFE', id: other, microductId: null });
  expect(swapSides(withDucts)).toEqual({
    a: { type: 'KVZ', id: kvzId, microductId: null },
    b: { type: 'MUFFE', id: muffeId, microductId: null },
    swapSides: true,
    orientationConfirmed: false,
  });
});

const filled = { reason: 'Plan 3', newRole: 'INCOMING', reserveNewEnds: true } as const;
it.each<readonly [string, Partial<TopologyValues>, boolean]>([
  ['as it was opened', {}, false],
  ['with reason, role and reserve', filled, true],
  ['without a role', { ...filled, newRole: '' }, false],
  ['without the reserve', { ...filled, reserveNewEnds: false }, false],
  ['with a reason of two characters', { ...filled, reason: ' ab ' }, false],
  ['without an object of the new type', { ...filled, a: chooseType('POP') }, false],
  ['as a replacement without a name', { ...filled, mode: 'REPLACE', replacementDesignation: ' ' }, false],
  ['as a named replacement', { ...filled, mode: 'REPLACE', replacementDesignation: 'VK 9' }, true],
])('checks whether a form %s can be previewed: %s', (_what, change, expected) => {
  const values = { ...start, ...change };
  const result = topologyContracts[values.mode].safeParse({ ...values, version: 1 });
  expect(result.success).toBe(expected);
  if (result.success) expect(result.data.replacementDesignation).toBe(change.replacementDesignation);
});
