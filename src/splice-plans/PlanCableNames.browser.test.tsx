import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderWithServer } from '../core/ui/renderWithServer.tsx';
import { makeCable } from '../editing/editingFixtures.ts';
import { PlanCableNames } from './PlanCableNames.tsx';
import { MuffeCables } from './panel/MuffeCables.tsx';
import { makeMuffePlan } from './planFixtures.ts';

it('adds its mark to a cable’s name if there is a parallel cable, even one that the plan doesn’t contain', async () => {
  const [left, planned] = ['7f39a', '7f39b'].map((start) =>
    makeCable({
      id: `${start}000-0000-4000-8000-000000000000`,
      cableDesignation: null,
      lineIdentifier: '',
    }),
  );
  if (!planned) return;
  const counts = { assigned: 0, reserved: 0, unallocated: 8 };
  const plan = makeMuffePlan({
    cables: [{ connectionId: planned.id, role: 'OUTGOING', cable: planned, ...counts }],
  });
  renderWithServer(
    <PlanCableNames plan={plan}>
      <MuffeCables plan={plan} />
    </PlanCableNames>,
    () => ({ items: [planned, left], total: 2, page: 1, pageSize: 25 }),
  );
  await page.getByText('Kabel und Rollen im Plan · 1').click();
  await expect.element(page.getByText('Kabel 7f39b')).toBeVisible();
});
