import { expect, test } from 'vitest';
import type { SnapshotData } from '../../core/contracts/offlinePackage.ts';
import type { WorkObject } from '../../core/contracts/work.ts';
import type { QueuedOperation } from '../../offline/offlineTypes.ts';
import { findLatestIn } from '../../offline/queue/findLatestIn.ts';
import {
  testAssignment,
  testId,
  testObject,
  testOperation,
  testPackage,
} from '../../offline/testing/workFixtures.ts';
import { describeRemainingWork } from '../../offline/work/describeRemainingWork.ts';
import { listTaskTiles } from './listTaskTiles.ts';

function tilesOf(object: WorkObject, snapshot: SnapshotData, operations: readonly QueuedOperation[] = []) {
  const stored = testPackage([[object, snapshot]]);
  const latest = findLatestIn(operations);
  const work = { object, snapshot, stored, operations, queue: operations, latest, recorded: latest };
  const tiles = listTaskTiles(
    { ...work, remaining: describeRemainingWork(stored, object), cables: stored.cables, places: [] },
    { path: '', canOpenDetails: false },
  );
  return Object.fromEntries(
    tiles.flatMap(({ key, badge, left }) => (left === undefined ? [] : [[key, [badge, left]]])),
  );
}

const direction = (name: string, prepared: boolean) => ({ id: testId(name), prepared, version: 0 });
const item = (code: string, completed = true) => ({ code, item: { code }, completed, version: 0 });
const done = testAssignment('s1', { progress: { completed: true, version: 0 } });

test('shows which tiles of a closure are unfinished, and counts a checked direction immediately', () => {
  const closure = testObject('muffe', { kind: 'Muffe', assignments: [done] });
  const snapshot = {
    checklist: [item('ENCLOSURE'), item('CABLE')],
    installedCassettes: 12,
    works: [direction('d1', true), direction('d2', true), direction('d3', true), direction('d4', false)],
  };
  expect(tilesOf(closure, snapshot)).toEqual({
    checklist: ['3/3', 0],
    'splice-map': ['1/1', 0],
    works: ['3/4', 1],
  });
  const tick = testOperation(1, {
    operationType: 'MUFFE_DIRECTION',
    objectType: 'MuffeCableWork',
    objectId: testId('d4'),
    payload: { prepared: true },
  });
  expect(tilesOf(closure, snapshot, [tick]).works).toEqual(['4/4', 0]);
  // The directions of a house distribution are read-only.
  expect(tilesOf(closure, { ...snapshot, isHouseDistribution: true })).toEqual({ checklist: ['3/3', 0] });
});

test('shows which tiles of a cabinet or POP are unfinished, except those without planned work', () => {
  const checklist = [item('PIPES'), item('CASSETTES', false)];
  const cabinet = testObject('kvz');
  expect(tilesOf(cabinet, { checklist, plannedCassettes: 12, installedCassettes: 4 })).toEqual({
    checklist: ['1/1', 0],
    cassettes: ['4/12', 8],
  });
  expect(tilesOf(cabinet, { checklist, plannedCassettes: 0 })).toEqual({ checklist: ['1/1', 0] });
  const pop = testObject('pop', { kind: 'Pop', assignments: [done, testAssignment('s2')] });
  expect(tilesOf(pop, { installationCompleted: false })).toEqual({
    'splice-plan': ['1/2', 1],
    installation: ['Offen', 1],
  });
});
