import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { showWithServer } from '../../../core/ui/showWithServer.tsx';
import { makeCable } from '../../../editing/editingFixtures.ts';
import { CableDirectory } from './CableDirectory.tsx';

it('tells cables apart that nobody has named, between the same two points', async () => {
  const [endA, endB] = [{ label: 'M1' }, { label: '12A07' }];
  const items = ['1', '2'].map((last) => {
    const id = `cccccccc-0000-4000-8000-00000000000${last}`;
    return { ...makeCable({ id, cableDesignation: null, lineIdentifier: id }), endA, endB };
  });
  showWithServer(<CableDirectory projectId="p" />, () => ({ items, total: 2, page: 1, pageSize: 25 }));
  for (const name of ['Kabel Nr. 1 M1 – 12A07', 'Kabel Nr. 2 M1 – 12A07']) {
    await expect.element(page.getByRole('link', { name }).first()).toBeVisible();
  }
});
