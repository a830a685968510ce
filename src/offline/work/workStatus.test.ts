import { expect, test } from 'vitest';
import type { WorkObject, WorkStatus } from '../../core/contracts/work.ts';
import { testAssignment, testObject, testPackage } from '../testing/workFixtures.ts';
import { packageWorkSummary } from './packageWorkSummary.ts';
import { objectWorkStatus } from './workStatus.ts';

const started = testAssignment('a', {
  progress: { completed: false, startedAt: '2026-03-01T08:00:00Z', version: 1 },
});

test.each<[Partial<WorkObject>, WorkStatus]>([
  [{ status: 'COMPLETED' }, 'COMPLETED'],
  [{ status: 'COMPLETED', planNeedsReview: true }, 'BLOCKED'],
  [{ status: 'NEEDS_REVIEW' }, 'NOT_STARTED'],
  [{ status: 'NEEDS_REVIEW', components: [{ kind: 'INSTALLATION', done: 0 }] }, 'NOT_STARTED'],
  [{ status: 'NEEDS_REVIEW', components: [{ kind: 'INSTALLATION', done: 1 }] }, 'ACTIVE'],
  [{ status: 'NEEDS_REVIEW', assignments: [started] }, 'ACTIVE'],
])('an object with %o is %s', (members, status) => {
  expect(objectWorkStatus(testObject('o', members))).toBe(status);
});

test('summarizes a package like the server, and counts each splice once', () => {
  const summary = packageWorkSummary(
    testPackage([
      [testObject('a', { kind: 'Muffe', assignments: [started] }), {}],
      [testObject('b', { kind: 'Muffe', status: 'BLOCKED', assignments: [started] }), {}],
      [
        testObject('house', { kind: 'Muffe', isHouseDistribution: true, status: 'ON_HOLD' as WorkStatus }),
        {},
      ],
    ]),
  );
  expect(summary).toMatchObject({
    objectCounts: { Kvz: { total: 0 }, Muffe: { total: 3 }, Pop: { total: 0 } },
    counts: { NOT_STARTED: 0, ACTIVE: 1, COMPLETED: 0, BLOCKED: 1, NEEDS_REVIEW: 0, ON_HOLD: 1 },
    weldCounts: { total: 1 },
  });
});
