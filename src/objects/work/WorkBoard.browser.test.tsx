import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import '../../core/ui/tokens.css';
import '../../core/ui/look.css';
import type { User } from '../../core/contracts/accounts.ts';
import { WorkStatus } from '../../core/contracts/work.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { OfflineDataContext } from '../../offline/hooks/useOfflineData.ts';
import { PROJECT_ID, testObject, testPackage } from '../../offline/testing/workFixtures.ts';
import { WorkBoard } from './WorkBoard.tsx';

it('shows the same name for a state on the card, in the filter and in the counts, and wraps no object’s name at 1280 px', async () => {
  const objects = WorkStatus.options.map((status, at) =>
    testObject(`KVz 20${at}`, { status, planNeedsReview: true, address: 'Am Alten Güterbahnhof 117' }),
  );
  const counts = Object.fromEntries(WorkStatus.options.map((status) => [status, 1]));
  // The device's copy contains problems that the server's list leaves out.
  const stored = testPackage(objects.map((object) => [object, { status: 'COMPLETED_WITH_ISSUES' }]));
  await page.viewport(1280, 900);
  renderWithServer(
    <OfflineDataContext value={{ localOnly: false, ready: true, packages: [stored], operations: [] }}>
      <main style={{ width: 980 }}>
        <WorkBoard projectId={PROJECT_ID} user={{ id: 'office', role: 'ADMIN' } as User} />
      </main>
    </OfflineDataContext>,
    (to) => {
      if (to.endsWith('/people')) return [];
      const wanted = new URLSearchParams(to.split('?')[1]).get('status');
      const found = objects.filter(({ status }) => !wanted || status === wanted);
      return { counts, objects: found, total: found.length, objectCounts: {}, activity: [], comments: [] };
    },
  );

  await page.getByText('Objektübersicht').click();
  const filter = page.getByRole('combobox', { name: 'Status' });
  const cards = page.getByRole('listitem');
  for (const [at, status] of WorkStatus.options.entries()) {
    await filter.selectOptions(status);
    await expect.element(cards).toHaveTextContent(`KVz 20${at}`);
    const name = filter.element().querySelector(':checked')?.textContent;
    await expect.element(cards.getByText(`${name}`, { exact: true })).toBeVisible();
    await expect.element(page.getByText(`${name}: 1`, { exact: true })).toBeVisible();
    const { height } = cards.getByText(`KVz 20${at}`, { exact: true }).element().getBoundingClientRect();
    expect(height).toBeLessThan(30);
  }
});

it.each([
  ['shows that a task was refused until the user has taken it, whatever else is saved', false],
  ['forgets a refused task with the next change if a colleague has taken it', true],
])('%s', async (_, isTaken) => {
  const [first, second] = ['KVz 1', 'KVz 2'].map((name) => testObject(name, { assignmentVersion: 1 }));
  let objects = [first, second];
  const user = { id: 'crew', name: 'Jonas', role: 'EMPLOYEE' } as User;
  const assignTo = (id: string, to: string) =>
    objects.map((object) =>
      object?.id === id ? { ...object, assignee: { id: to, name: to }, assignmentVersion: 2 } : object,
    );
  let isRefused = true;
  renderWithServer(<WorkBoard projectId={PROJECT_ID} user={user} />, (to) => {
    if (to.startsWith('PATCH') && isRefused) {
      isRefused = false;
      if (isTaken) objects = assignTo(`${first?.id}`, 'Oleg');
      return Response.json({ code: 'STALE_WRITE' }, { status: 409 });
    }
    const changed = objects.find((object) => to.startsWith('PATCH') && to.includes(`${object?.id}`));
    if (changed) objects = assignTo(changed.id, 'Jonas');
    if (to.endsWith('/people')) return [];
    return { counts: {}, objects, total: 2, objectCounts: {}, activity: [], comments: [] };
  });
  const alert = page.getByRole('alert');
  const card = (name: string) => page.getByRole('listitem').filter({ hasText: name });
  const take = (name: string) => card(name).getByRole('button', { name: 'Freie Aufgabe übernehmen' }).click();
  await take('KVz 1');
  await expect.element(alert).toBeVisible();
  await take('KVz 2');
  await expect.element(card('KVz 2')).toHaveTextContent('Jonas');
  if (!isTaken) {
    await expect.element(alert).toBeVisible();
    await take('KVz 1');
  }
  await expect.element(alert).not.toBeInTheDocument();
});
