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
