import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { SpliceTaskDirectory } from './SpliceTaskDirectory.tsx';
import { idOf, makeTask } from './taskFixture.ts';

it('keeps a splice in place that a colleague has completed, and shows its new state', async () => {
  const done = new Set<number>();
  renderWithServer(<SpliceTaskDirectory projectId="p" />, () => {
    const items = [1, 2, 3].map((number) => ({
      ...makeTask({ completed: done.has(number) }, number),
      id: idOf(number),
    }));
    return { items, total: items.length };
  });
  await page.getByRole('tab', { name: 'Aktiv' }).click();
  await expect.poll(listed).toEqual(['1 Nicht begonnen', '2 Nicht begonnen', '3 Nicht begonnen']);

  done.add(1);
  window.dispatchEvent(new Event('visibilitychange'));
  await expect.poll(listed).toEqual(['1 Abgeschlossen', '2 Nicht begonnen', '3 Nicht begonnen']);
  await page.getByRole('tab', { name: 'Alle' }).click();
  await page.getByRole('tab', { name: 'Aktiv' }).click();
  await expect.poll(listed).toEqual(['2 Nicht begonnen', '3 Nicht begonnen']);
});

function listed(): string[] {
  return [...document.querySelectorAll('tbody tr')].map((row) => {
    const [name, , state] = [...row.querySelectorAll('td')].map(({ textContent }) => textContent);
    return `${/\d+$/.exec(name ?? '')?.[0]} ${state}`;
  });
}
