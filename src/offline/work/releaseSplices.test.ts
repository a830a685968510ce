import { expect, test } from 'vitest';
import { KvzChecklistCode } from '../../core/contracts/enumerations.ts';
import { testAssignment, testId, testObject, testOperation, testPackage } from '../testing/workFixtures.ts';
import { releaseSplices } from './releaseSplices.ts';

const NOT_READY = 'WORK_KVZ_NOT_READY';
const kvz = { objectType: 'Kvz', objectId: testId('kvz') } as const;
const lastItem = testOperation(1, {
  ...kvz,
  operationType: 'KVZ_CHECKLIST',
  payload: { code: 'PIPES', completed: true },
});
const install = (installed: number) =>
  testOperation(2, { ...kvz, operationType: 'KVZ_CASSETTES', payload: { installed } });

test.each([
  ['nothing is queued', [], {}, NOT_READY],
  ['cassettes are still missing', [lastItem, install(3)], {}, NOT_READY],
  ['the queue completes the cabinet', [lastItem, install(4)], {}, null],
  ['the splice is blocked for another reason', [lastItem, install(4)], { blocked: 'X' }, 'X'],
  [
    'another cabinet isn’t on the device',
    [lastItem, install(4)],
    { offline: { objectId: testId('pop'), dependencyKvzIds: [testId('kvz'), testId('far')] } },
    NOT_READY,
  ],
])('shows the right block of a splice at a POP if %s', (_, queue, members, blocked) => {
  const splice = testAssignment('splice', {
    blocked: NOT_READY,
    offline: { objectId: testId('pop'), dependencyKvzIds: [testId('kvz')] },
    ...members,
  });
  const pop = testObject('pop', { kind: 'Pop', assignments: [splice] });
  const stored = testPackage([
    [pop, {}],
    [testObject('kvz'), { checklist: makeChecklist('PIPES'), installedCassettes: 0, plannedCassettes: 4 }],
  ]);
  expect(releaseSplices(pop, stored, queue).assignments?.[0]?.blocked).toBe(blocked);
});

test.each([
  ['keeps a block that came with the complete cabinet', '2026-03-01T08:00:00Z', NOT_READY],
  ['ignores a block that is older than the copy of the complete cabinet', '2026-03-01T09:00:00Z', null],
])('%s', (_, issuedAt, blocked) => {
  const splice = testAssignment('splice', {
    blocked: NOT_READY,
    offline: { objectId: testId('pop'), dependencyKvzIds: [testId('kvz')] },
  });
  const pop = testObject('pop', { kind: 'Pop', assignments: [splice] });
  const data = { checklist: makeChecklist(), installedCassettes: 4, plannedCassettes: 4 };
  const snapshots = [
    { id: pop.id, data: {} },
    { id: testId('kvz'), data, issuedAt },
  ];
  const stored = {
    ...testPackage([
      [pop, {}],
      [testObject('kvz'), {}],
    ]),
    snapshots,
  };
  expect(releaseSplices(pop, stored, []).assignments?.[0]?.blocked).toBe(blocked);
});

function makeChecklist(openCode?: string) {
  return KvzChecklistCode.options.map((code) => ({
    ...{ id: testId(code), item: { code }, version: 0 },
    completed: code !== openCode && code !== 'CASSETTES',
  }));
}
