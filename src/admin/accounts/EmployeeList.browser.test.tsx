import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { type Employee, EmployeeUpdateInput } from '../../core/contracts/accounts.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { EmployeeList } from './EmployeeList.tsx';

it('shows that an account was unblocked even if the list can’t be refetched', async () => {
  let isAway = false;
  renderWithServer(<EmployeeList />, (to) => {
    if (!to.startsWith('GET')) {
      isAway = true;
      return {};
    }
    return isAway ? new Response('', { status: 503 }) : listOf(anna);
  });
  await page.getByRole('button', { name: 'Entsperren' }).click();
  await expect.element(page.getByRole('button', { name: 'Sperren', exact: true })).toBeVisible();
});

it('shows in the dialog why the service refuses to block an account', async () => {
  const boss: Employee = { ...anna, role: 'ADMIN', blocked: false };
  renderWithServer(<EmployeeList />, (to) =>
    to.startsWith('GET') ? listOf(boss) : Response.json({ code: 'LAST_ADMIN' }, { status: 409 }),
  );
  await page.getByRole('button', { name: 'Sperren', exact: true }).click();
  await page.getByRole('button', { name: 'Bestätigen' }).click();
  await expect.element(page.getByRole('dialog')).toHaveTextContent('Der letzte aktive Administrator');
});

it('offers no change of an account with an unknown role, which would reset the role', async () => {
  renderWithServer(<EmployeeList />, () => listOf({ ...anna, role: 'PLANNER' }));
  await expect.element(page.getByText('Anna', { exact: true })).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Benutzer bearbeiten' })).not.toBeInTheDocument();
});

it('doesn’t undo a colleague’s change of the role when only the name is corrected', async () => {
  let stored = anna;
  const { sent } = renderWithServer(<EmployeeList />, () => listOf(stored));
  await page.getByRole('button', { name: 'Benutzer bearbeiten' }).click();
  await nameField.fill('Anna Busch');
  stored = { ...anna, role: 'ADMIN' };
  await save.click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Die Daten wurden inzwischen geändert.');
  expect(sent).toEqual([]);
  await page.getByRole('button', { name: 'Aktuelle Daten laden' }).click();
  await save.click();
  await expect.poll(() => sent).toMatchObject([{ body: { name: 'Anna Busch', role: 'ADMIN' } }]);
});

it('doesn’t mistake the user’s own change, whose answer was lost, for a colleague’s', async () => {
  let stored = anna;
  let isAway = false;
  const { sent } = renderWithServer(<EmployeeList />, (to) => {
    if (to.startsWith('PATCH')) stored = { ...stored, ...EmployeeUpdateInput.parse(sent.at(-1)?.body) };
    isAway ||= to.startsWith('PATCH') && sent.length === 1;
    if (isAway) throw new TypeError('Failed to fetch');
    return listOf(stored);
  });
  await page.getByRole('button', { name: 'Benutzer bearbeiten' }).click();
  await nameField.fill('Anna Bush');
  await save.click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  isAway = false;
  await nameField.fill('Anna Busch');
  await save.click();
  await expect.element(page.getByText('Anna Busch')).toBeVisible();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
});

it('recognizes the user’s last save and a colleague’s later one even if the list can’t be refetched', async () => {
  let stored = anna;
  const { sent } = renderWithServer(<EmployeeList />, (to) => {
    if (to.startsWith('PATCH')) stored = { ...stored, ...EmployeeUpdateInput.parse(sent.at(-1)?.body) };
    return sent.length > 0 && to.endsWith('search=') ? new Response('', { status: 503 }) : listOf(stored);
  });
  await page.getByRole('button', { name: 'Benutzer bearbeiten' }).click();
  for (const name of ['Anna Bush', 'Anna Busch']) {
    await nameField.fill(name);
    await save.click();
    await expect.element(page.getByText(name)).toBeVisible();
  }
  // The colleague restores the name that the list has shown first.
  stored = anna;
  await nameField.fill('Anna Buche');
  await save.click();
  await expect.element(page.getByText('Die Daten wurden inzwischen geändert.')).toBeVisible();
  expect(sent).toHaveLength(2);
});

const nameField = page.getByRole('textbox', { name: 'Name', exact: true });
const save = page.getByRole('button', { name: 'Speichern' });

const listOf = (employee: object) => ({ items: [employee], total: 1, page: 1, pageSize: 25 });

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
