import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { projectId } from '../../editing/editingFixtures.ts';
import PlanningUI from './PlanningUI.tsx';
import { idOf } from './planningFixtures.ts';

it('turns the pages of the POPs to choose from and of the EVS below them separately', async () => {
  renderWithServer(
    <PlanningUI projectId={projectId} admin />,
    (to) => {
      const asked = Number(/page=(\d+)/.exec(to)?.[1]);
      if (to.includes('/owners')) {
        const pops = asked <= 3 ? [{ id: idOf(asked), designation: `PoP ${asked}`, address: '' }] : [];
        return { muffen: [], pops, hasNext: asked < 3 };
      }
      if (to.includes('/planning/evs')) {
        return { items: asked <= 2 ? [{ id: idOf(10 + asked), number: asked }] : [], total: 26 };
      }
      return { items: [], total: 0 };
    },
    '/?part=PoP',
  );
  const pop = page.getByLabelText('Physischer Eigentümer').getByRole('option');
  const nextPops = page.getByRole('button', { name: 'Nächste Objekte' });
  await nextPops.click();
  await expect.element(pop.last()).toHaveTextContent('PoP 2');
  await nextPops.click();
  await expect.element(pop.last()).toHaveTextContent('PoP 3');
  await expect.element(page.getByText('EVS 1')).toBeVisible();

  await page.getByRole('button', { name: 'Weiter' }).click();
  await expect.element(page.getByText('EVS 2')).toBeVisible();
  await expect.element(pop.last()).toHaveTextContent('PoP 3');
});
