import { expect, test } from 'vitest';
import type { StoredPackage } from '../offlineTypes.ts';
import { testCable, testId, testObject, testPackage } from '../testing/workFixtures.ts';
import { dropLostCables, earliest, mergePackages, replacePackage } from './mergePackages.ts';

const [EARLY, LATE, LATER] = [
  '2026-03-01T08:00:00.000Z',
  '2026-03-01T09:00:00.000Z',
  '2026-03-01T10:00:00.000Z',
];

test('keeps the later snapshot of each object, and dates the package by its oldest snapshot', () => {
  const first = mergePackages(undefined, [{ offlinePackage: holding(['a', 'b'], LATE) }], 3);
  expect(first.preparation).toEqual({ totalObjects: 3, loadedObjects: 2, complete: false });
  const merged = mergePackages(
    first,
    [{ offlinePackage: holding(['c'], LATER) }, { offlinePackage: holding(['a'], EARLY) }],
    3,
  );
  expect(merged.snapshots.map(({ id, issuedAt }) => [id, issuedAt])).toEqual([
    [testId('a'), LATE],
    [testId('b'), LATE],
    [testId('c'), LATER],
  ]);
  expect(merged).toMatchObject({ issuedAt: LATE, objectCount: 3, preparation: { complete: true } });
  expect(merged.bytes).toBe(new TextEncoder().encode(JSON.stringify({ ...merged, bytes: 0 })).length);
});

test('a snapshot with invalid times doesn’t affect when the package was issued or expires', () => {
  const incoming = holding(['a', 'b'], LATE);
  const snapshots = incoming.snapshots.map((snapshot, at) =>
    at > 0 ? snapshot : { ...snapshot, issuedAt: 'yesterday', expiresAt: '' },
  );
  const merged = mergePackages(undefined, [{ offlinePackage: { ...incoming, snapshots } }], 2);
  expect(merged).toMatchObject({ issuedAt: LATE, expiresAt: incoming.expiresAt });
});

test('removes a requested object that the answer lacks, unless the stored one was issued later', () => {
  const stored = mergePackages(
    undefined,
    [{ offlinePackage: holding(['a', 'b'], EARLY) }, { offlinePackage: holding(['c'], LATER) }],
    3,
  );
  const askedIds = ['a', 'b', 'c'].map(testId);
  const merged = mergePackages(stored, [{ offlinePackage: holding(['a'], LATE), askedIds }], 2);
  expect(merged.objects.map(({ id }) => id)).toEqual([testId('a'), testId('c')]);
  const emptied = mergePackages(
    stored,
    [{ offlinePackage: holding([], '2026-03-02T00:00:00.000Z'), askedIds }],
    0,
  );
  expect(emptied).toMatchObject({ objects: [], issuedAt: '2026-03-02T00:00:00.000Z' });
});

test('an object without a snapshot in the answer keeps its stored data', () => {
  const stored = mergePackages(undefined, [{ offlinePackage: holding(['a', 'b'], EARLY) }], 2);
  const incoming = { ...holding(['a', 'b'], LATE), snapshots: holding(['a'], LATE).snapshots };
  const merged = mergePackages(stored, [{ offlinePackage: incoming, askedIds: ['a', 'b'].map(testId) }], 2);
  expect(merged.snapshots.map(({ id, issuedAt }) => [id, issuedAt])).toEqual([
    [testId('a'), LATE],
    [testId('b'), EARLY],
  ]);
});

test('a full download replaces everything except objects that were issued later', () => {
  const stored = mergePackages(
    undefined,
    [{ offlinePackage: holding(['a', 'gone'], EARLY) }, { offlinePackage: holding(['b'], LATER) }],
    3,
  );
  const whole = replacePackage(stored, holding(['a', 'b'], LATE));
  expect(whole.snapshots.map(({ id, issuedAt }) => [id, issuedAt])).toEqual([
    [testId('a'), LATE],
    [testId('b'), LATER],
  ]);
});

test('a newer answer removes a deleted comment, and an older answer doesn’t restore it', () => {
  const say = (name: string, about?: string) => ({
    id: testId(name),
    objectId: about && testId(about),
    author: { name: 'Büro' },
    createdAt: EARLY,
    text: name,
  });
  const read = ({ comments }: StoredPackage) => comments.map(({ text }) => text).sort();
  const whole = {
    ...holding(['a', 'b'], EARLY),
    comments: [say('withdrawn', 'a'), say('kept', 'a'), say('of b', 'b'), say('of all')],
  };
  const news = { ...holding(['a'], LATER), comments: [say('kept', 'a'), say('just delivered', 'a')] };
  const expected = ['just delivered', 'kept', 'of all', 'of b'];
  const renewed = mergePackages(whole, [{ offlinePackage: news }], 2);
  expect(read(renewed)).toEqual(expected);

  const older = { ...whole, issuedAt: LATE };
  expect(read(mergePackages(renewed, [{ offlinePackage: older }], 2))).toEqual(expected);
  expect(read(replacePackage(renewed, older))).toEqual(expected);
});

test('removes a cable if all its objects were requested and no answer contained it', () => {
  const cables = [
    testCable('old', { kvzId: testId('a'), muffeAId: testId('b'), issuedAt: EARLY }),
    testCable('kept', { kvzId: testId('a'), issuedAt: LATE }),
    testCable('far', { kvzId: testId('a'), popId: testId('x'), issuedAt: EARLY }),
    testCable('loop', { kvzId: testId('a'), endpoints: ['a', 'x'].map(endpoint), issuedAt: EARLY }),
    testCable('loose', { issuedAt: EARLY }),
  ];
  const stored = { ...holding(['a', 'b'], LATE), cables };
  const left = dropLostCables(stored, new Set([testId('a'), testId('b')]), LATE);
  expect(left.cables.map(({ label }) => label)).toEqual(['kept', 'far', 'loop', 'loose']);
});

test.each([
  ['2026-03-29T01:00:05Z', '2026-03-29T01:00:05.300Z', '2026-03-29T01:00:05.000Z'],
  ['2026-10-25T02:59:59+02:00', '2026-10-25T02:00:01+01:00', '2026-10-25T00:59:59.000Z'],
])('%s is earlier than %s, although not as a text', (first, second, expected) => {
  expect(earliest([second, undefined, first])).toBe(expected);
});

function endpoint(name: string) {
  return { id: testId(name) };
}

function holding(names: string[], issuedAt: string) {
  return testPackage(
    names.map((name) => [testObject(name), {}]),
    { issuedAt },
  );
}
