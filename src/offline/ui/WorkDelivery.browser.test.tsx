import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { OfflineDataContext } from '../hooks/useOfflineData.ts';
import type { QueuedOperation } from '../offlineTypes.ts';
import {
  PROJECT_ID,
  testCable,
  testId,
  testObject,
  testOperation,
  testPackage,
} from '../testing/workFixtures.ts';
import { WorkDelivery } from './WorkDelivery.tsx';

const [kvz, other] = [testObject('kvz'), testObject('other')];
const end = { id: testId('end'), side: 'A', version: 0 };
const stored = testPackage(
  [
    [kvz, {}],
    [other, {}],
  ],
  {
    cables: [testCable('cable', { kvzId: kvz.id, ends: [end] })],
  },
);
const reading = testOperation(1, {
  operationType: 'CABLE_MARKER',
  objectType: 'CableEnd',
  objectId: end.id,
  payload: { marker: 5 },
});

test.each<[string, Partial<QueuedOperation>, string]>([
  ['is pending', {}, 'here: Ausstehend there: project: Ausstehend'],
  [
    'was refused',
    { syncStatus: 'CONFLICT', lastError: 'STALE_WRITE' },
    'here: Konflikt, Prüfung erforderlich there: project: Konflikt, Prüfung erforderlich',
  ],
  ['has been delivered', { syncStatus: 'SYNCED' }, 'here: there: project:'],
])('the object and the project show the state of a reading that %s', async (_, state, text) => {
  const data = { localOnly: false, ready: true, packages: [stored], operations: [{ ...reading, ...state }] };
  renderForTest(
    <OfflineDataContext value={data}>
      here: <WorkDelivery projectId={PROJECT_ID} objectId={kvz.id} /> there:{' '}
      <WorkDelivery projectId={PROJECT_ID} objectId={other.id} /> project:{' '}
      <WorkDelivery projectId={PROJECT_ID} />
    </OfflineDataContext>,
  );
  await expect.element(page.elementLocator(document.body)).toHaveTextContent(text);
  expect(document.body.textContent?.replace(/\s+/g, ' ').trim()).toBe(text);
});
