/*
 * Tests how cables and splices are arranged by direction, using groups of cables and the one cable
 * under which a splice is listed. Cables are named by a letter, and their ids are derived from it.
 */
import { expect, it } from 'vitest';
import type { PackageCable } from '../../../core/contracts/offlinePackage.ts';
import { testAssignment, testCable, testId } from '../../../offline/testing/workFixtures.ts';
import { directionCableOf, groupLegacyCables } from './groupLegacyCables.ts';

const toKvz = (name: string, kvz: string) => testCable(name, { kvzId: testId(kvz) });
/**
 * The target tube is always 1, so only the source tube can influence the order.
 */
const splice = (source: string, tube: number, target: string) =>
  testAssignment(`${source}${tube}${target}`, {
    ...{ sourceCableId: testId(source), sourceTube: tube, targetCableId: testId(target), targetTube: 1 },
  });

// In the first case, tube 1 leads to c and tube 3 to a, both at cabinet k1. They form the group "c
// a", ahead of b with tube 2.
it.each<[string, PackageCable[], ReturnType<typeof splice>[], string[]]>([
  [
    'cables to one cabinet together, at the position of its first tube',
    [testCable('t'), toKvz('a', 'k1'), toKvz('b', 'k2'), toKvz('c', 'k1')],
    [splice('t', 3, 'a'), splice('t', 2, 'b'), splice('t', 1, 'c')],
    ['t', 'c a', 'b'],
  ],
  [
    'a cabinet’s cable separately if splices start on it',
    [toKvz('a', 'k1'), toKvz('b', 'k1')],
    [splice('a', 1, 'b')],
    ['a', 'b'],
  ],
  ['cables without splices by their labels', [testCable('c10'), testCable('c2')], [], ['c2', 'c10']],
])('sorts and groups cables: %s', (_name, cables, splices, expected) => {
  const groups = groupLegacyCables(splices, cables);
  expect(groups.map(([, ofGroup]) => ofGroup.map(({ cable }) => cable.label).join(' '))).toEqual(expected);
});

it.each([
  ['the target that leads to a cabinet', splice('k', 1, 'a'), 'a'],
  ['the source that leads to a cabinet, if the target doesn’t', splice('a', 1, 't'), 'a'],
  ['the target, if neither leads to a cabinet', splice('t', 1, 'u'), 'u'],
])('lists a splice under %s', (_name, assignment, cable) => {
  // Only k and a lead to cabinets. In the first case both ends do, and the target wins.
  const cables = [toKvz('k', 'k1'), toKvz('a', 'k2'), testCable('t'), testCable('u')];
  expect(directionCableOf(assignment, cables)).toBe(testId(cable));
});
