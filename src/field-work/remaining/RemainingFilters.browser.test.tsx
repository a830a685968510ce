import { MemoryRouter, useLocation } from 'react-router';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { RemainingFilters } from './RemainingFilters.tsx';

test('doesn’t count the first sort order as a filter, even if the user has chosen it', async () => {
  renderForTest(
    <MemoryRouter>
      <RemainingFilters kind="Kvz" />
    </MemoryRouter>,
  );
  const summary = page.getByText('Status und Sortierung');
  await summary.click();
  for (const [name, other, first] of [
    ['Sortieren nach', 'Adresse', 'Nummer / Bezeichnung'],
    ['Reihenfolge', 'Absteigend', 'Aufsteigend'],
  ] as const) {
    const select = page.getByLabelText(name);
    await select.selectOptions(other);
    await expect.element(summary).toHaveTextContent('· 1');
    await select.selectOptions(first);
    await expect.element(summary).not.toHaveTextContent('· 1');
  }
});

function Address() {
  return <output>{useLocation().search}</output>;
}

test('loses no letter of fast typing, and resets only the filters', async () => {
  renderForTest(
    <MemoryRouter initialEntries={['/?kind=Kvz&mine=true&rw=PIPES,SPLICES&page=3']}>
      <RemainingFilters kind="Kvz" />
      <Address />
    </MemoryRouter>,
  );
  const address = page.getByRole('status');
  await expect.element(page.getByText('Offene Arbeiten · 1 Kategorien gewählt')).toBeVisible();

  const search = page.getByRole('searchbox');
  await userEvent.type(search, 'Lindenallee 14');
  await expect.element(search).toHaveValue('Lindenallee 14');
  await expect.element(address).toHaveTextContent('page=1');
  await expect.element(address).toHaveTextContent('search=Lindenallee+14');

  await page.getByRole('button', { name: 'Filter zurücksetzen' }).click();
  await expect.element(address).toHaveTextContent(/^\?kind=Kvz&mine=true$/);
  await expect.element(search).toHaveValue('');
});
