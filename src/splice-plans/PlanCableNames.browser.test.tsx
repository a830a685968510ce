import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { showWithServer } from '../core/ui/showWithServer.tsx';
import { makeCable } from '../editing/editingFixtures.ts';
import { PlanCableNames } from './PlanCableNames.tsx';
import { MuffeCables } from './panel/MuffeCables.tsx';
import { makeMuffePlan } from './planFixtures.ts';

it('numbers a cable as everywhere else, though the plan leaves its twin out', async () => {
  const [left, planned] = ['1', '2'].map((last) =>
    makeCable({
      id: `cccccccc-0000-4000-8000-00000000000${last}`,
      cableDesignation: null,
      lineIdentifier: '',
    }),
  );
  if (!planned) return;
  const counts = { assigned: 0, reserved: 0, unallocated: 8 };
  const plan = makeMuffePlan({
    cables: [{ connectionId: planned.id, role: 'OUTGOING', cable: planned, ...counts }],
  });
  showWithServer(
    <PlanCableNames plan={plan}>
      <MuffeCables plan={plan} />
    </PlanCableNames>,
    () => ({ items: [planned, left], total: 2, page: 1, pageSize: 25 }),
  );
  await page.getByText('Kabel und Rollen im Plan · 1').click();
  await expect.element(page.getByText('Kabel Nr. 2')).toBeVisible();
});
