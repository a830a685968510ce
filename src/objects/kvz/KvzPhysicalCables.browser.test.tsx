import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { makeCable, projectId } from '../../editing/editingFixtures.ts';
import { createUnsavedChanges } from '../../editing/forms/createUnsavedChanges.ts';
import { GuardForTest } from '../../editing/forms/GuardForTest.tsx';
import { LeaveGuardContext } from '../../editing/forms/LeaveGuardContext.ts';
import { KvzPhysicalCables } from './KvzPhysicalCables.tsx';

it('asks before the next page of cables replaces a typed marker', async () => {
  const askBefore = vi.fn<(step: () => void, holdsInput?: boolean) => void>();
  renderWithServer(
    <LeaveGuardContext value={{ unsavedChanges: createUnsavedChanges(), askBefore }}>
      <KvzPhysicalCables projectId={projectId} kvzId="k" user={{ role: 'EMPLOYEE' }} />
    </LeaveGuardContext>,
    (to) => {
      const isFirst = to.endsWith('page=1');
      const cable = makeCable({ cableDesignation: isFirst ? 'VK 1' : 'VK 26' });
      return { items: [cable], total: 26, page: isFirst ? 1 : 2, pageSize: 25 };
    },
  );
  await page.getByText('VK 1 ·').click();
  const marker = page.getByLabelText('Werksmarkierung (m)').first();
  await marker.fill('21,5');
  await page.getByRole('button', { name: 'Weiter' }).click();
  expect(askBefore.mock.calls).toEqual([[expect.any(Function), true]]);
  await expect.element(marker).toHaveValue('21,5');

  askBefore.mock.calls[0]?.[0]();
  await expect.element(page.getByText('VK 26 ·')).toBeVisible();
});

it('keeps a refused marker on the page when the office has moved the cable to another cabinet', async () => {
  const cable = makeCable({ cableDesignation: 'VK 1' });
  const [a, b] = cable.ends;
  if (!a || !b) throw new Error();
  const moved = { ...cable, ends: [a, { ...b, endpoint: { ...b.endpoint, id: projectId, label: 'KVz 2' } }] };
  let isMoved = false;
  renderWithServer(
    <GuardForTest>
      <KvzPhysicalCables projectId={projectId} kvzId={b.endpoint.id} user={{ role: 'EMPLOYEE' }} />
    </GuardForTest>,
    (to) => {
      if (to.endsWith(cable.id)) return isMoved ? moved : cable;
      const items = isMoved ? [] : [cable];
      return { items, total: items.length, page: 1, pageSize: 25 };
    },
  );
  await page.getByText('VK 1 ·').click();
  const marker = page.getByLabelText('Werksmarkierung (m)').last();
  await marker.fill('21,5');
  isMoved = true;
  await page.getByRole('button', { name: 'Speichern' }).last().click();
  await expect.element(page.getByRole('heading', { name: 'KVz 2' })).toBeVisible();
  await expect.element(page.getByRole('alert')).toHaveTextContent('inzwischen geändert');
  await expect.element(marker).toHaveValue('21,5');
});
