import { MemoryRouter, useLocation } from 'react-router';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { RemainingFilters } from './RemainingFilters.tsx';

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
  await expect.element(address).toHaveTextContent('?kind=Kvz&mine=true');
  await expect.element(search).toHaveValue('');
});
