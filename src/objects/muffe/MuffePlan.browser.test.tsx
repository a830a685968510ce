import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { makeMuffePlan } from '../../splice-plans/planFixtures.ts';
import { MuffePlan } from './MuffePlan.tsx';

it('shows the active plan of a closure whose splices aren’t recorded tube by tube yet', async () => {
  const plan = makeMuffePlan({ status: 'APPROVED', active: true });
  const muffe = { projectId: plan.projectId, id: plan.muffeId, detailedSplicing: false };
  renderWithServer(
    <MuffePlan muffe={{ ...muffe, activeSplicePlanId: plan.id }} user={{ role: 'ADMIN' }} />,
    (to) => {
      if (to.endsWith(plan.id)) return plan;
      const items = to.endsWith('/splice-plans?page=1') ? [plan] : [];
      return { items, total: items.length, page: 1, pageSize: 25, planVersion: plan.version };
    },
  );
  await expect.element(page.getByRole('button', { name: 'Aktiven Plan zurückziehen' })).toBeVisible();
});
