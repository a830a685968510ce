import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderWithServer } from '../../../core/ui/renderWithServer.tsx';
import { makeCable } from '../../../editing/editingFixtures.ts';
import { CableDirectory } from './CableDirectory.tsx';

it('distinguishes unnamed cables between the same two points', async () => {
  const [endA, endB] = [{ label: 'M1' }, { label: '12A07' }];
  const items = ['7f39', 'a1c2'].map((start) => {
    const id = `${start}0000-0000-4000-8000-000000000000`;
    const cable = makeCable({ id, cableDesignation: null, lineIdentifier: id });
    return { ...cable, endA, endB, updatedAt: '2026-03-02T08:00:00Z' };
  });
  renderWithServer(<CableDirectory projectId="p" />, () => ({ items, total: 2, page: 1, pageSize: 25 }));
  for (const name of ['Kabel 7f39 M1 – 12A07', 'Kabel a1c2 M1 – 12A07']) {
    await expect.element(page.getByRole('link', { name }).first()).toBeVisible();
  }
  // The cards on a phone also show the date of the last change.
  await page.viewport(390, 844);
  await expect.element(page.getByText(/Aktualisiert:\s02.03.26/).first()).toBeVisible();
});
