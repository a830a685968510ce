import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { DeviceBootstrap } from '../offlineTypes.ts';
import { renderWithLayer } from '../testing/renderWithLayer.tsx';
import { testId, USER_ID } from '../testing/workFixtures.ts';
import { VaultMigrationForm } from './VaultMigrationForm.tsx';

const field = page.getByLabelText('Bisherige lokale Phrase');
const submit = page.getByRole('button', { name: 'Sicher umstellen' });

function answerSession(userId: string | undefined) {
  const user = {
    id: userId,
    login: 'crew1',
    email: null,
    name: 'Crew',
    role: 'EMPLOYEE',
    languageMode: 'de',
    mustChangePassword: false,
    organizationId: testId('org'),
    organizationName: 'Org',
  };
  vi.stubGlobal('fetch', async () =>
    userId === undefined
      ? Promise.reject(new TypeError('no network'))
      : Response.json({ user, csrfToken: 't' }),
  );
}

test.each([
  ['of a user confirmed by the server', USER_ID],
  ['without a confirmation if the server doesn’t answer', undefined],
])('migrates the data %s', async (_, serverUserId) => {
  answerSession(serverUserId);
  const migrateLegacyVault = vi.fn(async () => ({ records: 3, pending: 1 }));
  const retry = vi.fn();
  const deviceBootstrap = { retry } as unknown as DeviceBootstrap; // The form uses nothing else of it.
  renderWithLayer(<VaultMigrationForm userId={USER_ID} />, {}, { migrateLegacyVault, deviceBootstrap });
  await userEvent.fill(field, 'old phrase');
  await userEvent.click(submit);
  await expect.poll(() => retry).toHaveBeenCalledOnce();
  const serverUser = serverUserId === undefined ? undefined : expect.objectContaining({ id: serverUserId });
  expect(migrateLegacyVault).toHaveBeenCalledWith(USER_ID, 'old phrase', serverUser);
  await expect.element(field).toHaveValue('');
});

test('keeps the pass phrase after a failure, and never migrates for another user', async () => {
  answerSession(USER_ID);
  const migrateLegacyVault = vi.fn(() => Promise.reject(new Error('OFFLINE_UNLOCK_FAILED')));
  renderWithLayer(<VaultMigrationForm userId={USER_ID} />, {}, { migrateLegacyVault });
  await userEvent.fill(field, 'wrong phrase');
  await userEvent.click(submit);
  await expect.element(page.getByRole('alert')).toBeVisible();
  await expect.element(field).toHaveValue('wrong phrase');

  answerSession(testId('other'));
  await userEvent.click(submit);
  await expect.element(submit).toBeEnabled();
  expect(migrateLegacyVault).toHaveBeenCalledOnce();
});
