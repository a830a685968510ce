import { expect, it } from 'vitest';
import { DEVICE_TRACE } from '../../core/contracts/routeTrace.ts';
import type { QueuedOperation, SyncStatus } from '../../offline/offlineTypes.ts';
import { PROJECT_ID, testId, testOperation } from '../../offline/testing/workFixtures.ts';
import { chooseTrace, listDeliveredSplices } from './chooseTrace.ts';
import { testTrace } from './traceFixture.ts';

const device = testTrace({ source: DEVICE_TRACE });
const partial = testTrace({ source: DEVICE_TRACE, partialOffline: true });

it.each([
  ['nothing was spliced here', [], [], device, 'server'],
  ['a splice waits', [], ['PENDING'], device, 'device'],
  ['a splice is on its way', [], ['SYNCING'], device, 'device'],
  ['a splice failed and is tried again', [], ['RETRYABLE_ERROR'], device, 'device'],
  ['a splice has arrived after the server was asked', ['PENDING'], ['SYNCED'], device, 'device'],
  ['a splice was made and has arrived since', [], ['SYNCED'], device, 'device'],
  ['the server was asked after the splice had arrived', ['SYNCED'], ['SYNCED'], device, 'server'],
  ['the next splice waits', ['SYNCED'], ['SYNCED', 'PENDING'], device, 'device'],
  ['the server has refused the splice', [], ['REJECTED'], device, 'server'],
  ['somebody else was faster', [], ['CONFLICT'], device, 'server'],
  ['a splice waits, but the device holds a part of the project', [], ['PENDING'], partial, 'server'],
  ['a splice waits, and the device doesn’t hold the object', [], ['PENDING'], null, 'server'],
] as const)('%s', (_case, whenAsked, now, fromDevice, expected) => {
  const deliveredSplices = listDeliveredSplices(PROJECT_ID, splices(whenAsked));
  const server = { trace: testTrace(), deliveredSplices };
  const chosen = chooseTrace(server, fromDevice, splices(now));
  expect(chosen).toBe(expected === 'server' ? server.trace : fromDevice);
});

it('shows the server’s trace if the queue contains no splices of this project', () => {
  const server = { trace: testTrace(), deliveredSplices: new Set<string>() };
  const tick = testOperation(1, {
    operationType: 'POP_INSTALLATION',
    objectType: 'Pop',
    objectId: testId('pop'),
    payload: { completed: true },
  });
  expect(chooseTrace(server, device, [tick, splice(2, 'PENDING', testId('other'))])).toBe(server.trace);
});

it('shows the device’s trace until the server has answered', () => {
  expect(chooseTrace(undefined, partial, [])).toBe(partial);
});

function splices(states: readonly SyncStatus[]): QueuedOperation[] {
  return states.map((syncStatus, index) => splice(index + 1, syncStatus));
}

function splice(sequence: number, syncStatus: SyncStatus, projectId = PROJECT_ID): QueuedOperation {
  const wire = {
    operationType: 'SPLICE_COMPLETE',
    objectType: 'SpliceAssignment',
    objectId: testId(`a${sequence}`),
    payload: { completed: true },
    projectId,
  } as const;
  return testOperation(sequence, wire, { syncStatus });
}
