import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { ProjectMember } from '../../core/contracts/projects.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { ProjectMembers } from './ProjectMembers.tsx';

const choice = page.getByLabelText('Mitarbeiter auswählen');

it('gives access to the selected employee, even if another page of the list is shown', async () => {
  const { sent } = showMembers();
  await choice.selectOptions('Anna · anna@example.com · Gesperrt');
  await page.getByRole('button', { name: 'Weiter' }).click();
  await expect.element(page.getByRole('option', { name: 'Bert' })).toBeInTheDocument();
  await expect.element(choice).toHaveDisplayValue('Anna · anna@example.com · Gesperrt');
  expect(page.getByRole('option', { name: /Chef|Lieferant/ }).elements()).toEqual([]);
  await page.getByRole('button', { name: 'Zugang erteilen' }).click();
  await expect.poll(() => sent).toEqual([{ to: `PUT /api/projects/p/members/${anna.id}`, body: {} }]);
});

it('removes access only after a confirmation', async () => {
  const confirm = vi.spyOn(window, 'confirm').mockReturnValueOnce(false).mockReturnValueOnce(true);
  const { sent } = showMembers();
  const remove = page.getByRole('button', { name: 'Zugang entziehen · Bert' });
  await remove.click();
  expect(confirm).toHaveBeenCalledWith('Zugang für Bert zu diesem Projekt entziehen?');
  expect(sent).toEqual([]);
  await remove.click();
  await expect.poll(() => sent).toEqual([{ to: `DELETE /api/projects/p/members/${bert.id}`, body: {} }]);
});

const anna = makeUser(1, 'Anna', { blocked: true });
const bert = makeUser(2, 'Bert');
const chef = makeUser(3, 'Chef', { role: 'ADMIN' });
// This version doesn't know the role yet.
const supplier = { ...makeUser(4, 'Lieferant'), role: 'SUPPLIER' };

function showMembers() {
  return renderWithServer(<ProjectMembers projectId="p" />, (to) => {
    if (to.includes('/members?')) return { items: [bert], total: 1 };
    return { items: to.endsWith('page=1') ? [anna, chef, supplier] : [bert, supplier], total: 27 };
  });
}

function makeUser(digit: number, name: string, fields: Partial<ProjectMember> = {}): ProjectMember {
  return {
    id: `cccccccc-0000-4000-8000-00000000000${digit}`,
    login: name.toLowerCase(),
    email: `${name.toLowerCase()}@example.com`,
    name,
    role: 'EMPLOYEE',
    languageMode: 'de',
    mustChangePassword: false,
    organizationId: 'cccccccc-0000-4000-8000-000000000009',
    organizationName: 'Nordlicht Tiefbau',
    blocked: false,
    ...fields,
  };
}
