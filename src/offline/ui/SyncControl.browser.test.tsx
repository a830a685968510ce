import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { QueuedOperation } from '../offlineTypes.ts';
import { renderWithLayer } from '../testing/renderWithLayer.tsx';
import { PROJECT_ID, testId, testObject, testOperation, USER_ID } from '../testing/workFixtures.ts';
import { SyncControl } from './SyncControl.tsx';

const queued = (sequence: number, state: Partial<QueuedOperation> = {}) =>
  testOperation(
    sequence,
    {
      operationType: 'KVZ_CHECKLIST',
      objectType: 'Kvz',
      objectId: testObject('kvz').id,
      payload: { code: 'PIPES', completed: true },
    },
    state,
  );
const button = page.getByRole('button', { name: 'Synchronisierung' });
const dialog = page.getByRole('dialog', { name: 'Synchronisierung' });

test('shows pending work, delivers it on click, and then shows that everything is confirmed', async () => {
  const calls: string[] = [];
  const { device, raise } = renderWithLayer(
    <SyncControl viewerId={USER_ID} />,
    { operations: [queued(1), queued(2)] },
    {
      runSync: async (force) => {
        calls.push(`run ${force}`);
      },
      prepareOfflinePackages: async (force) => {
        calls.push(`prepare ${force}`);
      },
    },
  );
  await expect.element(button).toHaveTextContent('2');
  await userEvent.click(button);
  await expect.element(dialog.getByText('2 ausstehende Aktionen')).toBeVisible();
  const first = `/offline?screen=queue&project=${PROJECT_ID}#${testId('op1')}`;
  await expect.element(dialog.getByRole('link')).toHaveAttribute('href', first);
  const retry = dialog.getByRole('button', { name: 'Erneut versuchen' });
  await userEvent.click(retry);
  await expect.poll(() => calls).toEqual(['run true', 'prepare true']);

  device.syncState = { ...device.syncState, syncing: true };
  raise();
  await expect.element(retry).toBeDisabled();
  device.syncState = { ...device.syncState, syncing: false };
  device.operations = [queued(1, { syncStatus: 'SYNCED' }), queued(2, { syncStatus: 'SYNCED' })];
  raise();
  await expect.element(dialog.getByText('Alles vom Server bestätigt')).toBeVisible();
  await expect.element(button).toHaveTextContent(/^$/);
});

test('links to the conflicts, shows the server’s error, and returns the focus when closed', async () => {
  renderWithLayer(<SyncControl viewerId={USER_ID} />, {
    operations: [queued(1), queued(2, { syncStatus: 'CONFLICT' })],
    syncState: { server: false, syncing: false, error: 'RATE_LIMITED', lastSyncedCount: 0, retryAfterAt: 0 },
  });
  await expect.element(button).toHaveClass('error');
  await userEvent.click(button);
  for (const [name, screen] of [
    ['Konflikte', 'conflicts'],
    ['Warteschlange', 'queue'],
  ]) {
    const due = `/offline?screen=${screen}&project=${PROJECT_ID}#${testId('op2')}`;
    await expect.element(dialog.getByRole('link', { name })).toHaveAttribute('href', due);
  }
  await expect.element(dialog.getByRole('alert')).toBeVisible();
  await expect.element(dialog.getByText('1 Fehler')).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(dialog).not.toBeInTheDocument();
  await expect.element(button).toHaveFocus();
});

test('shows an error if the queue is unreadable, but nothing about another user’s vault', async () => {
  const { show } = renderWithLayer(
    <SyncControl viewerId={USER_ID} />,
    {},
    { listOperations: () => Promise.reject(new Error('OFFLINE_SCHEMA_BLOCKED')) },
  );
  await expect.element(button).toHaveClass('error');
  show(<SyncControl viewerId="somebody-else" />);
  await expect.element(button).toHaveClass('unknown');
});
