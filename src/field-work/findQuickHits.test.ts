import { expect, test } from 'vitest';
import type { WorkObject } from '../core/contracts/work.ts';
import { findQuickHits, listSearchables } from './findQuickHits.ts';

const uuid = '3f2504e0-4f89-41d3-9a0c-0305e82c3301';
const objects: WorkObject[] = [
  objectOf('kvz', 'Kvz', '12A07', { address: 'Lindenallee 14' }),
  objectOf('muffe', 'Muffe', 'S1 · M1'),
  objectOf('pop', 'Pop', 'PoP Mitte', {
    assignments: [{ id: 'a', evs: 7, progress: { completed: false, version: 0 } }],
  }),
  objectOf('nameless', 'Kvz', uuid),
];
const cables = [
  {
    id: 'named',
    cableDesignation: 'K-100',
    lineIdentifier: 'L5',
    endA: placed('S1'),
    endB: placed('12A07'),
    ends: [],
  },
  { id: 'stored', label: uuid, endpoints: [placed('Ring'), null], ends: [] },
  { id: '9a0c0000-0000-4000-8000-000000000000', cableDesignation: 'K-200', lineIdentifier: uuid, ends: [] },
];

test.each([
  ['12a07', ['kvz', 'named']],
  [' LINDEN ', ['kvz']],
  ['s1 / m1', ['muffe']],
  ['s1 · m1', ['muffe']],
  ['evs 7', ['pop']],
  ['kvz', ['nameless']],
  ['l5', ['named']],
  ['kabel', ['stored']],
  ['ring', ['stored']],
  ['3f2504e0', []],
  ['Kabel 9a0c', ['9a0c0000-0000-4000-8000-000000000000']],
])('the search text "%s" finds %j', (search, ids) => {
  expect(findQuickHits(search, listSearchables('p', objects, cables)).map(({ id }) => id)).toEqual(ids);
});

test('links each hit to its page, and returns at most eight hits, objects first', () => {
  const many = Array.from({ length: 12 }, (_, index) => objectOf(`k${index}`, 'Kvz', `12A${index}`));
  const hits = findQuickHits('12a', listSearchables('p', many, cables));

  expect(hits.map(({ id }) => id)).toEqual(many.slice(0, 8).map(({ id }) => id));
  expect(hits[0]).toMatchObject({ label: '12A0', to: '/projects/p/kvz/k0' });
  expect(findQuickHits('k-100', listSearchables('p', [], cables))[0]).toMatchObject({
    label: 'K-100',
    detail: 'S1 · 12A07',
    to: '/projects/p/cables/named',
  });
});

test('lists cables in the same order, whatever the order of the server or the device', () => {
  const listed = ['VK 10', 'HK 1', 'VK 2'].map((name) => ({ id: name, cableDesignation: name, ends: [] }));
  const labels = [listed, listed.toReversed()].map((order) =>
    findQuickHits('k', listSearchables('p', [], order)).map(({ label }) => label),
  );
  expect(labels).toEqual([
    ['HK 1', 'VK 2', 'VK 10'],
    ['HK 1', 'VK 2', 'VK 10'],
  ]);
});

test('tells unnamed cables apart by their marks, in the server’s list and in a package', () => {
  const [muffe, kvz] = [placed('M1'), placed('12A07')];
  const ends = [muffe, kvz].map((endpoint) => ({ side: '', endpoint }));
  const ids = ['7f39', 'a1c2'].map((start) => start + uuid.slice(4));
  const listed = ids.map((id) => ({ id, lineIdentifier: uuid, ends, endA: muffe, endB: kvz }));
  const stored = ids.map((id) => ({ id, label: uuid, ends: [], endpoints: [muffe, kvz] }));
  for (const twins of [listed, stored]) {
    expect(findQuickHits('12a', listSearchables('p', [], twins))).toMatchObject([
      { label: 'Kabel 7f39', detail: 'M1 · 12A07' },
      { label: 'Kabel a1c2', detail: 'M1 · 12A07' },
    ]);
  }
});

function placed(label: string) {
  return { id: label, label };
}

function objectOf(
  id: string,
  kind: WorkObject['kind'],
  label: string,
  more: Partial<WorkObject> = {},
): WorkObject {
  return { id, kind, label, status: 'ACTIVE', progress: { percent: 0 }, ...more };
}
