import { expect, it } from 'vitest';
import { DEVICE_TRACE } from '../../core/contracts/routeTrace.ts';
import type { QueuedOperation, SyncStatus } from '../../offline/offlineTypes.ts';
import { PROJECT_ID, testId, testOperation } from '../../offline/testing/workFixtures.ts';
import { chooseTrace, listDeliveredSplices } from './chooseTrace.ts';
import { testTrace } from './traceFixture.ts';

const device = testTrace({ source: DEVICE_TRACE });
const partial = testTrace({ source: DEVICE_TRACE, partialOffline: true });

it.each([
  ['shows the server’s trace if nothing was spliced on the device', [], [], device, 'server'],
  ['shows the device’s trace while a splice is queued', [], ['PENDING'], device, 'device'],
  ['shows the device’s trace while a splice is being sent', [], ['SYNCING'], device, 'device'],
  [
    'shows the device’s trace while a failed splice waits for a retry',
    [],
    ['RETRYABLE_ERROR'],
    device,
    'device',
  ],
  [
    'shows the device’s trace if a splice was delivered after the request',
    ['PENDING'],
    ['SYNCED'],
    device,
    'device',
  ],
  [
    'shows the device’s trace if a splice was made and delivered after the request',
    [],
    ['SYNCED'],
    device,
    'device',
  ],
  [
    'shows the server’s trace if the splice was delivered before the request',
    ['SYNCED'],
    ['SYNCED'],
    device,
    'server',
  ],
  [
    'shows the device’s trace while a further splice is queued',
    ['SYNCED'],
    ['SYNCED', 'PENDING'],
    device,
    'device',
  ],
  ['shows the server’s trace if the splice was refused', [], ['REJECTED'], device, 'server'],
  ['shows the server’s trace if the splice is in conflict', [], ['CONFLICT'], device, 'server'],
  [
    'shows the server’s trace if the device has only a part of the project',
    [],
    ['PENDING'],
    partial,
    'server',
  ],
  ['shows the server’s trace if the device lacks the object', [], ['PENDING'], null, 'server'],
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
