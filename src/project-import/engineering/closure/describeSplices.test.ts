/*
 * Checks how the closure's splice rows become form input, how that input becomes the draft actions
 * for the service, and which tubes and cables are offered first. The functions under test are
 * pure, so the cases call them directly with the shared workspace fixture or altered copies of it.
 * A refused input comes back as a text key instead of an action, which is why some cases expect a
 * plain string.
 */
import { expect, test } from 'vitest';
import type { UnallocatedTubeSet } from '../../../core/contracts/engineeringWorkspace.ts';
import { testWorkspace } from '../reviewFixtures.ts';
import {
  beginSplice,
  chooseTubeSet,
  describeUpdates,
  type SpliceFields,
  spliceOnto,
  suggestTarget,
} from './describeSplices.ts';

/**
 * An absent closure gives an empty list here, so the tests below fail on their expectations and
 * not while the module loads.
 */
const records = testWorkspace.muffes[0]?.spliceRows ?? [];
const splices = records.map(beginSplice);

test('selects the splices that need a confirmation', () => {
  // Only row 3 isn't confirmed yet; beginSplice selects exactly the rows whose review status isn't
  // CONFIRMED.
  expect(splices.map(({ row, isSelected }) => [row, isSelected])).toEqual([
    [2, false],
    [3, true],
    [4, false],
  ]);
});

/**
 * Tube numbers are numeric here, although the form holds them as strings. The cases below vary
 * this update.
 */
const edit = {
  operation: 'EDIT',
  row: 3,
  incomingCableId: 'Cables-2',
  incomingHkBd: 2,
  outgoingCableId: 'Cables-3',
  outgoingBd: 2,
  spliceType: 'SPLICE',
};
// A typed "0" is sent as null, meaning no tube. For a reserve the incoming tube is never read, so
// even "x" there does no harm. An undefined update stands for the answer 'validation'.
test.each<[string, Partial<SpliceFields>, object | undefined]>([
  ['as it is', {}, edit],
  [
    'as a transit without a tube',
    { spliceType: 'TRANSIT', outgoingBd: '0' },
    { ...edit, spliceType: 'TRANSIT', outgoingBd: null },
  ],
  [
    'as a reserve, ignoring the incoming tube',
    { spliceType: 'RESERVE', incomingHkBd: 'x', outgoingBd: '' },
    { operation: 'SET_RESERVE', row: 3, outgoingCableId: 'Cables-3', outgoingBd: null },
  ],
  ['with the high tube number of a large cable', { outgoingBd: '60' }, { ...edit, outgoingBd: 60 }],
  ['only with a valid tube number', { incomingHkBd: '1,5' }, undefined],
  ['only with a tube number that a cable can have', { outgoingBd: '501' }, undefined],
])('sends a splice %s', (_case, typed, update) => {
  const [splice] = splices.filter(({ row }) => row === 3).map((row) => ({ ...row, ...typed }));
  expect(splice && describeUpdates('Muffe-2', [splice])).toEqual(
    update ? { kind: 'UPDATE_MUFFE_SPLICES', muffeId: 'Muffe-2', updates: [update] } : 'validation',
  );
});

const [trunk, branch] = testWorkspace.cables;
/**
 * The differing capitals show that the end types are compared regardless of case. Both ends must
 * be closures for a transit.
 */
const transit = trunk && { ...trunk, fromType: 'Muffe', toType: 'MUFFE' };
// Starting from "10", three tubes go onto 10, 11 and 12. An empty start and "0" both read as no
// tube, which spliceOnto replaces with 1.
test.each([
  ['10', transit, [10, 11, 12], 'TRANSIT'],
  ['', branch, [1, 2, 3], 'SPLICE'],
  ['0', branch, [1, 2, 3], 'SPLICE'],
])('splices onto consecutive tubes, starting from "%s"', (start, target, targetTubes, spliceType) => {
  expect(spliceOnto('Muffe-2', 'Cables-2', [3, 5, 7], target, start)).toEqual(
    expect.objectContaining({
      tubes: [3, 5, 7],
      splices: [3, 5, 7].map((sourceTube, at) => ({
        sourceTube,
        targetCableId: target?.id,
        targetTube: targetTubes[at],
        spliceType,
      })),
    }),
  );
});

// For two tubes, cable a fails because neither 2 nor 5 is free after 1 and 4, while b has 5 and 6.
// For three tubes no cable has a run, so b is taken from its lowest free tube, 2.
test.each<[string, count: number, free: Readonly<Record<string, readonly number[]>>, target: object]>([
  [
    'the first cable with enough free tubes in a row',
    2,
    { a: [1, 4], b: [2, 5, 6] },
    { cable: { id: 'b' }, start: 5 },
  ],
  ['a cable with some free tubes', 3, { b: [2, 4] }, { cable: { id: 'b' }, start: 2 }],
  ['the first cable if none has free tubes', 1, {}, { cable: { id: 'a' }, start: 1 }],
])('suggests splicing free tubes onto %s', (_case, count, free, target) => {
  const [muffe] = testWorkspace.muffes;
  if (!muffe || !branch) throw new Error('No closure');
  const cables = ['a', 'b'].map((id) => ({ ...branch, id }));
  // A reserve row serves as the template, because reserved tubes count as free. Only its outgoing
  // side is replaced.
  const [reserve] = records.filter(({ spliceType }) => spliceType === 'RESERVE');
  const spliceRows = Object.entries(free).flatMap(([outgoingCableId, tubes]) =>
    tubes.flatMap((outgoingBd) => (reserve ? { ...reserve, outgoingCableId, outgoingBd } : [])),
  );
  expect(suggestTarget({ ...muffe, spliceRows }, cables, count)).toMatchObject(target);
});

test('refuses to splice from an invalid tube number or onto a cable that no longer exists', () => {
  expect(spliceOnto('Muffe-2', 'Cables-2', [3], branch, 'drei')).toBe('validation');
  // The target is checked before the start, so a missing cable is reported with its own text.
  expect(spliceOnto('Muffe-2', 'Cables-2', [3], undefined, '1')).toBe(
    'projectImport.engineering.fields.selectObject',
  );
});

// The cable id is the fourth part of the group id, read only after the expected prefix. An unknown
// cable, another prefix or no group at all leads to the first set.
test.each([
  ['group:muffe-unallocated:Muffe-2:Cables-3', 'Cables-3'],
  ['group:muffe-unallocated:Muffe-2:Cables-9', 'Cables-2'],
  ['group:muffe-splice:Muffe-2:Cables-3', 'Cables-2'],
  [undefined, 'Cables-2'],
])('when opened from the task %s, starts with the tubes of %s', (groupId, cableId) => {
  const set = { cableLabel: '', tubePrefix: '', rezizCount: 12, tubes: [1] };
  const sets: UnallocatedTubeSet[] = [
    { ...set, cableId: 'Cables-2' },
    { ...set, cableId: 'Cables-3' },
  ];
  expect(chooseTubeSet(sets, groupId)?.cableId).toBe(cableId);
});
