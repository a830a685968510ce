import { expect, it } from 'vitest';
import { mapTubeRanges } from './mapTubeRanges.ts';
import { branchId, makeContext, makeContextCable, numbersTo, trunkId, tubeIdOf } from './rangeFixtures.ts';

const trunk = [makeContextCable(trunkId, 'HK 1', numbersTo(144)), 'INCOMING'] as const;
const branch = [makeContextCable(branchId, 'KVz 7', numbersTo(144)), 'OUTGOING'] as const;
const thin = [makeContextCable(branchId, 'KVz 7', numbersTo(12), 6), 'OUTGOING'] as const;
const gapped = [makeContextCable(branchId, 'KVz 7', [1, 3]), 'OUTGOING'] as const;
const ranges = { sourceCableId: trunkId, sourceRange: '1-2', targetCableId: branchId, targetRange: '4, 3' };

it('maps the tubes in the order in which their numbers were entered', () => {
  const { source, target, pairs } = mapTubeRanges(makeContext([trunk, branch]), ranges);
  expect([source.id, target.id]).toEqual([trunkId, branchId]);
  expect(pairs).toEqual([makePair(1, 4), makePair(2, 3)]);
});

it.each([
  ['a missing cable', makeContext([trunk, branch]), { targetCableId: '' }, 'INVALID_RANGE'],
  ['a cable with the wrong role', makeContext([trunk, branch]), { targetCableId: trunkId }, 'INVALID_RANGE'],
  ['an approved plan', makeContext([trunk, branch], { status: 'APPROVED' }), {}, 'INVALID_RANGE'],
  ['tubes with different numbers of fibres', makeContext([trunk, thin]), {}, 'GROUP_CAPACITY'],
  ['a number without a tube', makeContext([trunk, gapped]), { targetRange: '1, 2' }, 'GROUP_CAPACITY'],
  ['101 pairs', makeContext([trunk, branch]), { sourceRange: '1-101', targetRange: '1-101' }, 'BATCH_LIMIT'],
] as const)('refuses to splice two ranges because of %s', (_what, context, change, fault) => {
  expect(() => mapTubeRanges(context, { ...ranges, ...change })).toThrow(fault);
});

function makePair(sourceNumber: number, targetNumber: number) {
  return {
    sourceNumber,
    targetNumber,
    sourceTubeId: tubeIdOf(trunkId, sourceNumber),
    targetTubeId: tubeIdOf(branchId, targetNumber),
    rezizCount: 12,
  };
}
