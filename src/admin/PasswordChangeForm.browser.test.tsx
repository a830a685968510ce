import { useQueryClient } from '@tanstack/react-query';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { queryKeys } from '../core/api/queryKeys.ts';
import { PasswordChangeInput } from '../core/contracts/accounts.ts';
import { officeUser } from '../core/contracts/userFixtures.ts';
import { renderWithServer } from '../core/ui/renderWithServer.tsx';
import { PasswordChangeForm } from './PasswordChangeForm.tsx';

it.each([
  ['the first attempt was stored', 'old', 'LOSE_ANSWER', 'Passwort erfolgreich geändert.'],
  ['the first attempt never arrived', 'old', 'HANG_UP', 'Passwort erfolgreich geändert.'],
  ['the old password was mistyped', 'odd', 'HANG_UP', 'Das aktuelle Passwort'],
])(
  'after a lost answer, sends the change again and reports the right outcome if %s',
  async (_, typed, fault, told) => {
    let password = 'old';
    let isFirst = true;
    const server = renderWithServer(<OfficeForm />, (to) => {
      if (to.startsWith('GET')) return session;
      const isLost = isFirst;
      isFirst = false;
      if (isLost && fault === 'HANG_UP') throw new TypeError('Failed to fetch');
      const { currentPassword, newPassword } = PasswordChangeInput.parse(server.sent.at(-1)?.body);
      if (currentPassword !== password) return refuse('PASSWORD_INVALID');
      if (currentPassword === newPassword) return refuse('PASSWORD_UNCHANGED');
      password = newPassword;
      if (isLost) throw new TypeError('Failed to fetch');
      return {};
    });
    await page.getByTestId('pw-current').fill(typed);
    await page.getByTestId('pw-new').fill('twelve letters');
    await page.getByTestId('pw-confirm').fill('twelve letters');
    await page.getByTestId('pw-submit').click();
    await expect.element(page.getByText(told)).toBeVisible();
    expect(password).toBe(typed === 'old' ? 'twelve letters' : 'old');
  },
);

it('reports a late success, keeps the next password that the user has typed by then, and never shows a password as text', async () => {
  let isAway = true;
  renderWithServer(<OfficeForm />, (to) => {
    if (isAway) throw new TypeError('Failed to fetch');
    return to.startsWith('GET') ? session : {};
  });
  await page.getByTestId('pw-current').fill('the old one');
  await page.getByTestId('pw-new').fill('twelve letters');
  await page.getByTestId('pw-confirm').fill('twelve letters');
  await page.getByTestId('pw-submit').click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await page.getByTestId('pw-new').fill('twelve others');
  isAway = false;
  window.dispatchEvent(new Event('online'));
  await expect.element(page.getByText('Passwort erfolgreich geändert.')).toBeVisible();
  await expect.element(page.getByTestId('pw-new')).toHaveValue('twelve others');
  await expect.element(page.getByTestId('pw-current')).toHaveValue('');
  await expect.element(page.getByText(/the old one|twelve/)).not.toBeInTheDocument();
});

const session = { user: officeUser, csrfToken: 'next' };

function OfficeForm() {
  useQueryClient().setQueryData(queryKeys.session(), session);
  return <PasswordChangeForm />;
}

const refuse = (code: string) => Response.json({ code }, { status: 422 });
