import { createMemoryRouter, RouterProvider } from 'react-router';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { DraftStoreContext } from '../../editing/forms/DraftStoreContext.ts';
import { UnsavedChangesGuard } from '../../editing/forms/UnsavedChangesGuard.tsx';
import { OfflineDataContext } from '../../offline/hooks/useOfflineData.ts';
import type { QueuedOperation } from '../../offline/offlineTypes.ts';
import { renderWithLayer } from '../../offline/testing/renderWithLayer.tsx';
import { testId, testOperation } from '../../offline/testing/workFixtures.ts';
import { LogoutButton } from './LogoutButton.tsx';

const waiting = testOperation(1, {
  operationType: 'KVZ_CHECKLIST',
  objectType: 'Kvz',
  objectId: testId('kvz1'),
  payload: { code: 'PIPES', completed: true },
});

test('asks before signing out if the server is unreachable or entries wait for delivery', async () => {
  const onLogout = vi.fn(async () => {});
  const surround = (localOnly: boolean, operations: readonly QueuedOperation[] = []) => (
    <OfflineDataContext value={{ localOnly, ready: true, packages: [], operations }}>
      <LogoutButton onLogout={onLogout} />
    </OfflineDataContext>
  );
  const { show } = renderWithLayer(surround(true));
  const button = page.getByRole('button', { name: 'Abmelden' });
  await button.click();
  await expect.element(page.getByRole('dialog')).toHaveTextContent('erst, wenn der Server erreichbar ist');
  await expect.element(page.getByRole('dialog')).not.toHaveTextContent('Noch nicht übertragen');
  await page.getByRole('button', { name: 'Abbrechen' }).click();
  expect(onLogout).not.toHaveBeenCalled();
  await button.click();
  await page.getByRole('button', { name: 'Bestätigen' }).click();
  await expect.poll(() => onLogout).toHaveBeenCalledOnce();

  show(surround(false));
  await button.click();
  await expect.poll(() => onLogout).toHaveBeenCalledTimes(2);

  show(surround(false, [waiting]));
  await button.click();
  await expect.element(page.getByRole('dialog')).toHaveTextContent('Noch nicht übertragen: 1.');
  expect(onLogout).toHaveBeenCalledTimes(2);
});

test('asks before signing out if a draft contains unsaved choices', async () => {
  const onLogout = vi.fn(async () => {});
  const drafts = { store: new Map(), dirty: new Map([['owner-plan:M1', true]]), shown: new Map() };
  const router = createMemoryRouter([
    {
      path: '/',
      element: (
        <DraftStoreContext value={drafts}>
          <UnsavedChangesGuard>
            <LogoutButton onLogout={onLogout} />
          </UnsavedChangesGuard>
        </DraftStoreContext>
      ),
    },
  ]);
  renderForTest(<RouterProvider router={router} />);
  await page.getByRole('button', { name: 'Abmelden' }).click();
  await page.getByRole('button', { name: 'Änderungen verwerfen' }).click();
  await expect.poll(() => onLogout).toHaveBeenCalledOnce();
});
