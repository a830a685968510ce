import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { type Employee, EmployeeInput } from '../../core/contracts/accounts.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { EmployeeForm } from './EmployeeForm.tsx';

it('after a lost answer, shows that the employee already exists instead of refusing the login as taken', async () => {
  const rows: Partial<Employee>[] = [];
  let isAway = false;
  const { sent } = renderWithServer(<EmployeeForm />, (to) => {
    if (isAway) throw new TypeError('Failed to fetch');
    if (to.startsWith('GET')) return { items: rows, total: rows.length, page: 1, pageSize: 25 };
    const { password: _, ...input } = EmployeeInput.parse(sent.at(-1)?.body);
    if (rows.length > 0) return Response.json({ code: 'LOGIN_ALREADY_TAKEN' }, { status: 409 });
    rows.push({ ...account, ...input });
    isAway = true;
    throw new TypeError('Failed to fetch');
  });
  const title = page.getByRole('heading', { name: 'Mitarbeiter anlegen' });
  const name = page.getByRole('textbox', { name: 'Name' });
  await expect.element(title).toBeVisible();
  if (!name.query()?.checkVisibility()) await title.click();
  await name.fill('Lena Brandt');
  await page.getByRole('textbox', { name: 'Login' }).fill('lena');
  await page.getByLabelText('Passwort', { exact: true }).fill('handed over to her');
  await page.getByLabelText('Passwort bestätigen').fill('handed over to her');
  await page.getByRole('button', { name: 'Mitarbeiter anlegen' }).click();
  await expect.element(page.getByRole('alert')).toBeVisible();

  await name.fill('Lena Brand');
  isAway = false;
  await page.getByRole('button', { name: 'Mitarbeiter anlegen' }).click();
  await expect.element(page.getByText('Schon angelegt: „Lena Brandt“.')).toBeVisible();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  await expect.element(name).toHaveValue('Lena Brand');
  expect(sent).toHaveLength(1);
});

const account: Employee = {
  id: 'cccccccc-0000-4000-8000-000000000001',
  login: 'lena',
  email: null,
  name: '',
  role: 'EMPLOYEE',
  languageMode: 'de',
  organizationId: 'cccccccc-0000-4000-8000-000000000009',
  organizationName: 'Nordlicht Tiefbau',
  blocked: false,
  mustChangePassword: true,
  projectCount: 0,
  createdAt: '2026-03-01T08:00:00.000Z',
};
