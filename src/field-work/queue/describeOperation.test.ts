import { expect, test } from 'vitest';
import {
  testAssignment,
  testCable,
  testId,
  testObject,
  testOperation,
  testPackage,
} from '../../offline/testing/workFixtures.ts';
import {
  describeRefusal,
  loadedServerValue,
  queuedObjectLabel,
  queuedPayloadSummary,
} from './describeOperation.ts';

const begun = testAssignment('splice', {
  progress: { completed: false, startedAt: '2026-03-01T07:00:00.000Z', version: 1 },
});
const stored = testPackage(
  [
    [
      testObject('KVz 1', { address: 'Lindenallee 1' }),
      { installedCassettes: 3, checklist: [{ item: { code: 'PIPES' }, completed: true, version: 1 }] },
    ],
    [
      testObject('M1', { kind: 'Muffe', assignments: [begun] }),
      { installedCassettes: null, works: [{ id: testId('dir'), prepared: false, version: 0 }] },
    ],
  ],
  { cables: [testCable('VK 1', { ends: [{ id: testId('end'), side: 'A', marker: '20.5', version: 0 }] })] },
);
const kvz = { objectType: 'Kvz', objectId: testId('KVz 1') } as const;
const muffe = { objectType: 'Muffe', objectId: testId('M1') } as const;

test.each([
  [
    { ...kvz, operationType: 'KVZ_CHECKLIST', payload: { code: 'PIPES', completed: false } },
    ['KVz 1 · Lindenallee 1', 'Rohrmontage · Nein', 'Ja'],
  ],
  [
    { ...kvz, operationType: 'KVZ_CASSETTES', payload: { installed: 0 } },
    ['KVz 1 · Lindenallee 1', '0', '3'],
  ],
  [
    { ...muffe, operationType: 'MUFFE_CASSETTES', payload: { installedCassettes: null } },
    ['M1', 'Nicht angegeben', 'Nicht angegeben'],
  ],
  [
    {
      operationType: 'MUFFE_DIRECTION',
      objectType: 'MuffeCableWork',
      objectId: testId('dir'),
      payload: { prepared: true },
    },
    ['M1', 'Ja', 'Nein'],
  ],
  [
    {
      operationType: 'CABLE_MARKER',
      objectType: 'CableEnd',
      objectId: testId('end'),
      payload: { marker: 21 },
    },
    ['VK 1', '21\u00a0m', '20,5\u00a0m'],
  ],
  [
    {
      operationType: 'SPLICE_START',
      objectType: 'SpliceAssignment',
      objectId: testId('splice'),
      payload: {},
    },
    ['M1', '', 'Nein'],
  ],
  [
    {
      operationType: 'SPLICE_COMPLETE',
      objectType: 'SpliceAssignment',
      objectId: testId('splice'),
      payload: { completed: true },
    },
    ['M1', 'Ja', 'Nein'],
  ],
  [
    { ...kvz, operationType: 'COMMENT', payload: { text: 'Deckel klemmt' }, projectId: testId('gone') },
    ['KVz 1 · Lindenallee 1', 'Deckel klemmt', 'Arbeitsobjekt nicht verfügbar'],
  ],
] as const)('names the object, content and server value of the operation %j', (wire, expected) => {
  const operation = testOperation(1, wire);
  expect([
    queuedObjectLabel(operation, [stored]),
    queuedPayloadSummary(operation, [stored]),
    loadedServerValue(operation, [stored]),
  ]).toEqual(expected);
});

test('omits a marker that the dialog sent unchanged with a checked label', () => {
  const wire = {
    operationType: 'CABLE_MARKER',
    objectType: 'CableEnd',
    objectId: testId('end'),
    payload: { marker: 19, physicalLabelInstalled: true },
  } as const;
  const seen = { marker: 19, physicalLabelInstalled: false };
  const operation = testOperation(1, wire, { syncStatus: 'CONFLICT', seen });
  expect([queuedPayloadSummary(operation, [stored]), loadedServerValue(operation, [stored])]).toEqual([
    'Kabellängenmarkierung angebracht: Ja',
    'Nein',
  ]);
});

test('names no cable end for a marker if the package doesn’t contain the end', () => {
  const wire = {
    operationType: 'CABLE_MARKER',
    objectType: 'CableEnd',
    objectId: testId('replaced'),
    payload: { marker: 19, physicalLabelInstalled: true },
  } as const;
  const operation = testOperation(1, wire, { syncStatus: 'CONFLICT' });
  expect(queuedPayloadSummary(operation, [stored])).toBe('19\u00a0m · Kabellängenmarkierung angebracht: Ja');
});

test('names a splice whose plan was replaced', () => {
  const splice = { objectId: testId('M1'), pair: 'VK 1 · HK-Bd 3 → VK 2 · Bd 5' };
  const wire = {
    operationType: 'SPLICE_COMPLETE',
    objectType: 'SpliceAssignment',
    objectId: testId('replaced'),
    payload: { completed: true },
  } as const;
  const operation = testOperation(1, wire, { splice });
  expect(queuedObjectLabel(operation, [stored])).toBe('M1');
  expect(queuedPayloadSummary(operation, [stored])).toBe(`${splice.pair} · Ja`);
  const revoked = { ...operation, lastError: 'OFFLINE_ACCESS_REVOKED' };
  expect(queuedPayloadSummary(revoked, [stored])).toBe('Arbeitsobjekt nicht verfügbar');
});

test.each([
  ['CABLE_MARKER', 'CableEnd', { marker: 100 }, ['VK 9', 'KVz 1 · 100\u00a0m']],
  ['MUFFE_DIRECTION', 'MuffeCableWork', { prepared: true }, ['KVz 1', 'VK 9 · Ja']],
] as const)('names a cable that was replaced: %s', (operationType, objectType, payload, expected) => {
  const place = { id: testId('KVz 1'), name: 'KVz 1' };
  const cable = { name: 'VK 9', place, objectIds: [place.id], besideIds: [] };
  const wire = { operationType, objectType, objectId: testId('replaced'), payload };
  const operation = testOperation(1, wire, { cable });
  expect([queuedObjectLabel(operation, [stored]), queuedPayloadSummary(operation, [stored])]).toEqual(
    expected,
  );
});

test.each([
  ['VALIDATION_ERROR', 'REJECTED', 10, 8, true],
  ['STALE_WRITE', 'CONFLICT', 10, 8, true],
  ['A_CODE_OF_ITS_OWN', 'REJECTED', 1, 0, true],
  ['STALE_WRITE', 'CONFLICT', 8, 8, false],
  ['VALIDATION_ERROR', 'REJECTED', 10, null, false],
  ['OFFLINE_CANCELLED', 'REJECTED', 10, 8, false],
  ['NETWORK_ERROR', 'RETRYABLE_ERROR', 10, 8, false],
] as const)(
  'the explanation of %s (%s) for a count of %i cassettes mentions the %s planned ones: %s',
  (code, syncStatus, installed, planned, isTold) => {
    const wire = { ...kvz, operationType: 'KVZ_CASSETTES', payload: { installed } } as const;
    const operation = testOperation(1, wire, { syncStatus, lastError: code });
    const lowered = testPackage([[testObject('KVz 1'), { plannedCassettes: planned }]]);
    const plan = `Das sind mehr Kassetten als geplant. Im Plan: ${planned}.`;
    const general = describeRefusal(operation, code, []);
    expect(general).not.toBe('');
    expect(describeRefusal(operation, code, [lowered])).toBe(isTold ? `${general} ${plan}` : general);
  },
);
