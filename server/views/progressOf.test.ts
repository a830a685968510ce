import { expect, it } from 'vitest';
import { makeDemoRecords } from '../demo/makeDemoRecords.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { Store } from '../Store.ts';
import { isKvzReady } from './progressOf.ts';

const { records } = new Store(undefined, (files) => makeDemoRecords('', files));
const kvz = findDemoRecord(findDemoRecord(records.projects, 'name', 'Auenviertel').kvz, 'number', 'KVz 1');

it.each([
  [4, 'CASSETTES', false],
  [0, 'CASSETTES', true],
  [0, 'PIPES', false],
])(
  'with %i planned cassettes and only %s open, a cabinet frees its splices: %s',
  (planned, open, isReady) => {
    const checklist = kvz.checklist.map((item) => ({ ...item, completed: item.code !== open }));
    expect(isKvzReady({ ...kvz, plannedCassettes: planned, checklist })).toBe(isReady);
  },
);
