import { expect, test } from 'vitest';
import type { WorkObject } from '../../core/contracts/work.ts';
import { testId, testObject, testPackage } from '../testing/workFixtures.ts';
import { describeRemainingWork } from './describeRemainingWork.ts';
import { filterRemainingWork, type RemainingWorkFilter } from './filterRemainingWork.ts';

const muffe = (name: string, members: Partial<WorkObject>, openItems: string[]) => {
  const object = testObject(name, { kind: 'Muffe', ...members });
  const checklist = ['ENCLOSURE', 'CABLE'].map((code) => ({
    id: testId(code),
    code,
    completed: !openItems.includes(code),
    version: 0,
  }));
  const data = {
    checklist,
    installedCassettes: 6,
    connectionsConfirmed: true,
    status: 'IN_PROGRESS' as const,
  };
  return describeRemainingWork(testPackage([[object, data]]), object);
};

const progress = (percent: number | null) => ({ percent, planningComplete: true });
const works = [
  muffe(
    'M10',
    { label: 'M10 · Nord', address: 'Weg 2', updatedAt: '2026-03-02T08:00:00Z', progress: progress(10) },
    ['ENCLOSURE', 'CABLE'],
  ),
  muffe(
    'M2',
    { label: 'M2 · Süd', address: 'Weg 10', updatedAt: '2026-03-03T08:00:00Z', progress: progress(90) },
    ['CABLE'],
  ),
  muffe('M3', { label: 'M3', address: 'Am\nHang', planNeedsReview: true, progress: progress(null) }, []),
];

test.each<[RemainingWorkFilter, string[]]>([
  [{}, ['M2', 'M3', 'M10']],
  [{ order: 'desc' }, ['M10', 'M3', 'M2']],
  [{ sort: 'progress' }, ['M3', 'M10', 'M2']],
  [{ sort: 'address' }, ['M3', 'M10', 'M2']],
  [{ sort: 'updatedAt' }, ['M2', 'M10', 'M3']],
  [{ sort: 'status' }, ['M10', 'M2', 'M3']],
  [{ search: 'm10 / NORD' }, ['M10']],
  [{ search: 'weg' }, ['M2', 'M10']],
  [{ search: 'am hang' }, ['M3']],
  [{ status: 'ACTIVE' }, ['M2', 'M10']],
  [{ montageStatus: 'COMPLETED' }, []],
  [{ attention: true }, ['M3']],
  [{ categories: ['ENCLOSURE', 'CABLE'] }, ['M2', 'M10']],
  [{ categories: ['ENCLOSURE', 'CABLE'], match: 'all' }, ['M10']],
  [{ categories: ['PLAN'] }, ['M3']],
])('the filter %o returns %o', (filter, names) => {
  const found = filterRemainingWork(works, filter).map(({ object }) => object.label.split(' ')[0]);
  expect(found).toEqual(names);
});
