import { expect, test } from 'vitest';
import type { QueuedOperation } from '../offlineTypes.ts';
import { applyPendingOperations } from '../packages/applyPendingOperations.ts';
import { testCable, testId, testObject, testOperation, testPackage } from '../testing/workFixtures.ts';
import { describeRemainingWork } from './describeRemainingWork.ts';

const kvz = testObject('kvz');
const issue = (code: string) => ({ id: testId(code), code, active: true });
const issues = [issue('CABLE_LENGTH_MISSING'), issue('CABLE_LABEL_MISSING'), issue('GAS_STOP_MISSING')];
const end = (name: string, side: string) => ({
  id: testId(name),
  side,
  marker: null,
  physicalLabelInstalled: false,
  version: 0,
});
const cableOf = (name: string) =>
  testCable(name, {
    endpoints: [{ id: kvz.id }, { id: testId('muffe') }],
    ends: [end(`${name}A`, 'A'), end(`${name}B`, 'B')],
  });
const read = (sequence: number, name: string, values: object, state: Partial<QueuedOperation> = {}) =>
  testOperation(
    sequence,
    { operationType: 'CABLE_MARKER', objectType: 'CableEnd', objectId: testId(name), payload: values },
    state,
  );
const bothEnds = [
  read(1, 'c1A', { marker: 10, physicalLabelInstalled: true }),
  read(2, 'c1B', { marker: 90, physicalLabelInstalled: true }),
];

test.each<[string, string[], QueuedOperation[], string[]]>([
  ['nothing was recorded', ['c1'], [], ['LENGTH', 'LABEL', 'GAS_STOP']],
  ['readings and labels were recorded', ['c1'], bothEnds, ['GAS_STOP']],
  [
    'one of the entries was discarded',
    ['c1'],
    [
      bothEnds[0],
      { ...bothEnds[1], syncStatus: 'REJECTED', lastError: 'OFFLINE_CANCELLED' },
    ] as QueuedOperation[],
    ['LENGTH', 'GAS_STOP'],
  ],
  [
    'only the readings were recorded',
    ['c1'],
    [read(1, 'c1A', { marker: 1 }), read(2, 'c1B', { marker: 2 })],
    ['LABEL', 'GAS_STOP'],
  ],
  ['another cable is unfinished', ['c1', 'c2'], bothEnds, ['LENGTH', 'LABEL', 'GAS_STOP']],
  [
    'a cabinet without cables got its label',
    [],
    [
      testOperation(1, {
        operationType: 'KVZ_LABEL',
        objectType: 'Kvz',
        objectId: kvz.id,
        payload: { installed: true },
      }),
    ],
    ['LENGTH', 'GAS_STOP'],
  ],
])('lists the issues that are still open if %s', (_, cables, queue, open) => {
  const stored = testPackage([[kvz, { issues }]], { cables: cables.map(cableOf) });
  const overlay = applyPendingOperations(stored, queue);
  const told = describeRemainingWork(overlay, overlay.objects[0] ?? kvz).warnings.map(({ label }) => label);
  expect(told.filter((label) => label.startsWith('issueCodes.'))).toEqual(
    open.map((code) => `issueCodes.${code === 'GAS_STOP' ? code : `CABLE_${code}`}_MISSING`),
  );
});
