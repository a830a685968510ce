import { expect, test } from 'vitest';
import type { FieldPlan, PackageCable } from '../../core/contracts/offlinePackage.ts';
import type { StoredPackage } from '../../offline/offlineTypes.ts';
import {
  testAssignment,
  testCable,
  testId,
  testObject,
  testPackage,
} from '../../offline/testing/workFixtures.ts';
import { buildBundleLayout, lacksFarEnd } from './buildBundleLayout.ts';

const kvz = testId('kvz');

interface Planned {
  /** Numbers of the tubes that are spliced, with one entry for each splice. */
  readonly spliced?: readonly number[];
  readonly reserves?: readonly Partial<FieldPlan['reserves'][number]>[];
  readonly cable?: Partial<PackageCable>;
  readonly hasPlan?: boolean;
}

function network({ spliced = [], reserves = [], cable = {}, hasPlan = true }: Planned): StoredPackage {
  const assignments = spliced.map((sourceTube, position) =>
    testAssignment(`s${position}`, { sourceCableId: testId('drop'), sourceTube }),
  );
  const fieldPlan = { reserves: reserves.map((reserve) => ({ connectionId: testId('drop'), ...reserve })) };
  return testPackage(
    [
      [testObject('kvz', { label: 'KVz 3', address: 'Ring 1' }), {}],
      [testObject('muffe', { kind: 'Muffe', assignments }), hasPlan ? { fieldPlan } : {}],
    ],
    { cables: [testCable('drop', { kvzId: kvz, muffeAId: testId('muffe'), ...cable })] },
  );
}
const tubes = [{ number: 2 }, { number: 1 }];

test.each<{ name: string; planned: Planned; bundles: object; reasons: string[] }>([
  {
    name: 'spliced once or kept in reserve',
    planned: {
      cable: { tubes },
      spliced: [1],
      reserves: [
        { number: 2, referenceEvsNumber: 7 },
        { number: 2, referenceEvsNumber: 8 },
      ],
    },
    bundles: {
      workingBds: [{ number: 1 }],
      reserveBds: [{ number: 2, reserveStatus: 'STANDARD_RESERVE', referenceEvsNumber: 7, note: null }],
      ambiguousBds: [],
    },
    reasons: [],
  },
  {
    name: 'planned twice',
    planned: { spliced: [2, 2, 1], reserves: [{ number: 1 }] },
    bundles: {
      workingBds: [],
      ambiguousBds: [1, 2].map((number) => ({ number, reason: 'CONFLICT_BRANCH' })),
    },
    reasons: ['CONFLICT_BRANCH'],
  },
  {
    name: 'not planned',
    planned: { cable: { tubes }, spliced: [2] },
    bundles: { workingBds: [{ number: 2 }], ambiguousBds: [{ number: 1, reason: 'UNPLANNED' }] },
    reasons: ['UNPLANNED_BD'],
  },
  {
    name: 'neither listed nor planned',
    planned: { hasPlan: false },
    bundles: { workingBds: [], reserveBds: [], ambiguousBds: [], totalCount: 0 },
    reasons: ['NO_TUBES', 'PLAN_MISSING'],
  },
])('describes tubes that are $name', ({ planned, bundles, reasons }) => {
  const layout = buildBundleLayout(network(planned), kvz);
  const needsProjectCheck = reasons.length > 0;
  expect(layout?.cables).toMatchObject([{ ...bundles, reasons, needsProjectCheck }]);
  expect(layout?.totals.needsProjectCheck).toBe(needsProjectCheck);
});

test('lists the cables of a cabinet with their names in natural order', () => {
  const stored = network({ spliced: [1] });
  const cables = [10, 9].map((number) => testCable(`K ${number}`, { kvzId: kvz }));
  const layout = buildBundleLayout({ ...stored, cables: [...cables, ...stored.cables] }, kvz);
  expect(layout).toMatchObject({ kvzNumber: 'KVz 3', kvzAddress: 'Ring 1' });
  expect(layout?.cables.map(({ cableLabel }) => cableLabel)).toEqual(['drop', 'K 9', 'K 10']);
  expect(layout?.totals).toMatchObject({ cables: 3, workingCount: 1, reserveCount: 0, totalCount: 1 });
  expect(buildBundleLayout(stored, testId('muffe'))).toBeNull();
});

test('lists a cable between two cabinets at both of them', () => {
  const endpoints = ['near', 'far'].map((name) => ({ id: testId(name) }));
  const stored = testPackage(
    ['near', 'far'].map((name) => [testObject(name), {}]),
    { cables: [testCable('loop', { kvzId: testId('near'), endpoints })] },
  );
  const labels = endpoints.map(({ id }) =>
    buildBundleLayout(stored, id)?.cables.map(({ cableLabel }) => cableLabel),
  );
  expect(labels).toEqual([['loop'], ['loop']]);
});

test('detects that a partial package lacks the closures that decide how the tubes are used', () => {
  const whole = network({ spliced: [1] });
  const objects = whole.objects.filter(({ kind }) => kind === 'Kvz');
  const preparation = { totalObjects: 9, loadedObjects: 2, complete: false };
  expect(lacksFarEnd({ ...whole, objects, preparation }, kvz)).toBe(true);
  expect(lacksFarEnd({ ...whole, preparation }, kvz)).toBe(false);
  expect(lacksFarEnd({ ...whole, objects }, kvz)).toBe(false);
});
