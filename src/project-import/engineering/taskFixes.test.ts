/*
 * Checks which fixes `fixesOf` offers for a task, and in which order. Each test varies `testGroup`
 * through the helper `fixes`, which reduces the result to pairs of name and draft. The table
 * covers tasks with exactly one fix; the tests after it cover the pair for a cable's capacity, the
 * cases without a fix, and deferred tasks.
 */
import { expect, test } from 'vitest';
import type { EngineeringGroup } from '../../core/contracts/engineeringReview.ts';
import { testGroup, testWorkspace } from './reviewFixtures.ts';
import { fixesOf } from './taskFixes.ts';

/**
 * The task refers to the closure unless `change` replaces the object, since `change` is spread
 * last.
 */
function fixes(change: Partial<EngineeringGroup>, workspace = testWorkspace) {
  const objectRef = { kind: 'MUFFE', id: 'Muffe-2', label: 'M1' };
  return fixesOf({ ...testGroup, objectRef, ...change }, workspace).map(({ name, draft }) => [name, draft]);
}

/**
 * Of these entries only 3 and 4 are usable: 'x' isn't a number, and 0 isn't a tube.
 */
const tubeTask = {
  type: 'MUFFE_UNALLOCATED_TUBES',
  allowedActions: ['ALLOCATE_MUFFE_TUBES'],
  descriptionParams: { tubesCsv: '3, 4,x,0', cableId: 'Cables-2' },
};

test.each<[task: Partial<EngineeringGroup>, name: string, draft: object]>([
  [{ allowedActions: ['CONFIRM_REVIEW_GROUP'] }, 'confirmAsInFile', { groupId: 'group:1' }],
  [
    { type: 'HEADER_DETAIL_MISMATCH', allowedActions: ['CONFIRM_REVIEW_GROUP'] },
    ...(['confirmKeepSpliceMap', { kind: 'CONFIRM_REVIEW_GROUP' }] as const),
  ],
  [tubeTask, 'makeLocalMuffeReserveNoEvs', { muffeId: 'Muffe-2', cableId: 'Cables-2', tubes: [3, 4] }],
  [
    { type: 'POP_UNALLOCATED_TUBES', allowedActions: ['CONFIRM_REVIEW_GROUP'] },
    ...(['confirmAsInFile', { kind: 'CONFIRM_REVIEW_GROUP' }] as const),
  ],
  [{ allowedActions: ['NORMALIZE_EVS_LOCAL_FIBERS'] }, 'normalizeLocalFibers', { cableId: 'Muffe-2' }],
  [{ allowedActions: ['EXCLUDE_HOUSE_DROPS'] }, 'excludeHouseDrops', { muffeId: 'Muffe-2' }],
  [
    { allowedActions: ['CONFIRM_RESERVES_BULK'] },
    ...(['keepLocalMuffeReserveNoEvs', { rows: [{ sheet: 'SpliceMap', row: 5 }] }] as const),
  ],
])('for the task %o, offers the fix %s', (task, name, draft) => {
  // Comparing with a list of one pair also proves that no second fix is offered. The draft is
  // matched only in the members that the row names.
  expect(fixes(task)).toEqual([[name, expect.objectContaining(draft)]]);
});

test('offers to increase the fibre count of a cable to the suggested value, or to the usual one', () => {
  const counts = (suggestedRezizCount: string | number) =>
    fixes({ type: 'CABLE_HK_BD_CAPACITY_EXCEEDED', descriptionParams: { suggestedRezizCount } });
  // Index 1, because renumbering the tubes is offered first.
  expect(counts('72')[1]).toEqual(['increaseCableCapacity', expect.objectContaining({ newRezizCount: 72 })]);
  // 'many' can't be read as a number, so the usual count of 144 is taken.
  expect(counts('many')[1]).toEqual([expect.anything(), expect.objectContaining({ newRezizCount: 144 })]);
});

test('offers no fix that would change nothing, and none for a resolved task', () => {
  // The action is still allowed here, but no tube remains once 'x' and 0 are dropped.
  expect(fixes({ ...tubeTask, descriptionParams: { tubesCsv: 'x,0' } })).toEqual([]);
  expect(fixes({ ...tubeTask, resolutionState: 'RESOLVED' })).toEqual([]);
  const reserves = { ...testWorkspace.reserves, unassigned: [] };
  expect(fixes({ allowedActions: ['CONFIRM_RESERVES_BULK'] }, { ...testWorkspace, reserves })).toEqual([]);
});

test('keeps the fixes of a deferred task, unless it depends on another task', () => {
  const deferred = { ...tubeTask, resolutionState: 'DEFERRED' } as const;
  expect(fixes(deferred)).toEqual(fixes(tubeTask));
  // The same deferred task loses its fixes through the dependency alone.
  expect(fixes({ ...deferred, dependsOnGroupIds: ['group:pop-root'] })).toEqual([]);
});
