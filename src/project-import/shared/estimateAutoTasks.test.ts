import { expect, it } from 'vitest';
import { testSession } from '../sessionFixture.ts';
import { estimateAutoTasks } from './estimateAutoTasks.ts';

it('adds up the tasks for checklists and splices', () => {
  const counts = {
    ...testSession.summary.counts,
    kvzs: 4,
    muffes: 3,
    muffeSpliceAssignments: 10,
    muffeTransitAssignments: 2,
    muffeHouseDropAssignments: 1,
    popConfirmedAssignments: 5,
  };
  expect(estimateAutoTasks(counts)).toEqual({
    kvzChecklists: 20,
    muffeChecklists: 6,
    splices: 18,
    total: 44,
  });
});
