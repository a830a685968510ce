import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { createUnsavedChanges } from '../../editing/forms/createUnsavedChanges.ts';
import { LeaveGuardContext } from '../../editing/forms/LeaveGuardContext.ts';
import { BundleList } from './BundleList.tsx';

it('asks before the button closes a form with unsaved input', async () => {
  const askBefore = vi.fn<(step: () => void, holdsInput?: boolean) => void>();
  renderWithServer(
    <LeaveGuardContext value={{ unsavedChanges: createUnsavedChanges(), askBefore }}>
      <BundleList projectId="p" user={{ role: 'ADMIN' }} />
    </LeaveGuardContext>,
    () => ({ items: [], total: 0, page: 1, pageSize: 25 }),
  );
  const toggle = page.getByRole('button', { name: 'Mikrorohrverband anlegen' });
  const designation = page.getByLabelText('Bezeichnung');
  await toggle.click();
  await designation.fill('MRV 9');
  await toggle.click();
  expect(askBefore.mock.calls).toEqual([[expect.any(Function), true]]);
  await expect.element(designation).toHaveValue('MRV 9');
  askBefore.mock.calls[0]?.[0]();
  await expect.element(designation).not.toBeInTheDocument();
});
