import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import type { Employee } from '../../core/contracts/accounts.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { EmployeeList } from './EmployeeList.tsx';

it('shows that an account was unblocked even if the list can’t be refetched', async () => {
  let isAway = false;
  renderWithServer(<EmployeeList />, (to) => {
    if (!to.startsWith('GET')) {
      isAway = true;
      return {};
    }
    return isAway ? new Response('', { status: 503 }) : { items: [anna], total: 1, page: 1, pageSize: 25 };
  });
  await page.getByRole('button', { name: 'Entsperren' }).click();
  await expect.element(page.getByRole('button', { name: 'Sperren', exact: true })).toBeVisible();
});

it('shows in the dialog why the service refuses to block an account', async () => {
  const boss: Employee = { ...anna, role: 'ADMIN', blocked: false };
  renderWithServer(<EmployeeList />, (to) =>
    to.startsWith('GET')
      ? { items: [boss], total: 1, page: 1, pageSize: 25 }
      : Response.json({ code: 'LAST_ADMIN' }, { status: 409 }),
  );
  await page.getByRole('button', { name: 'Sperren', exact: true }).click();
  await page.getByRole('button', { name: 'Bestätigen' }).click();
  await expect.element(page.getByRole('dialog')).toHaveTextContent('Der letzte aktive Administrator');
});

const anna: Employee = {
  id: 'cccccccc-0000-4000-8000-000000000001',
  login: 'anna',
  email: null,
  name: 'Anna',
  role: 'EMPLOYEE',
  languageMode: 'de',
  organizationId: 'cccccccc-0000-4000-8000-000000000009',
  organizationName: 'Nordlicht Tiefbau',
  blocked: true,
  mustChangePassword: false,
  projectCount: 0,
  createdAt: '2026-03-01T08:00:00.000Z',
};
