import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { OfflineDataContext } from '../../offline/hooks/useOfflineData.ts';
import { showWithLayer } from '../../offline/testing/showWithLayer.tsx';
import { LogoutButton } from './LogoutButton.tsx';

test('who couldn’t sign in again is asked before he is signed out', async () => {
  const onLogout = vi.fn(async () => {});
  const surround = (localOnly: boolean) => (
    <OfflineDataContext value={{ localOnly, ready: true, packages: [], operations: [] }}>
      <LogoutButton onLogout={onLogout} />
    </OfflineDataContext>
  );
  const { show } = showWithLayer(surround(true));
  const button = page.getByRole('button', { name: 'Abmelden' });
  await button.click();
  await expect.element(page.getByRole('dialog')).toHaveTextContent('Bitte erneut online anmelden');
  await page.getByRole('button', { name: 'Abbrechen' }).click();
  expect(onLogout).not.toHaveBeenCalled();
  await button.click();
  await page.getByRole('button', { name: 'Bestätigen' }).click();
  await expect.poll(() => onLogout).toHaveBeenCalledOnce();

  show(surround(false));
  await button.click();
  await expect.poll(() => onLogout).toHaveBeenCalledTimes(2);
});
