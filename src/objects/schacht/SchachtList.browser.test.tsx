import { useLocation } from 'react-router';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { typeFast } from '../../core/ui/typeFast.ts';
import { SchachtList } from './SchachtList.tsx';

function Address() {
  return <output data-testid="address">{useLocation().search}</output>;
}

it('writes the search into the address immediately, but debounces the request', async () => {
  const asked: string[] = [];
  renderWithServer(
    <>
      <SchachtList projectId="p" />
      <Address />
    </>,
    (to) => {
      asked.push(to.slice(to.indexOf('?')));
      return { items: [], total: 60, page: 1, pageSize: 25 };
    },
    '/?page=3&order=desc&status=open',
  );
  await expect.element(page.getByText('Einträge: 60')).toBeVisible();
  await typeFast(page.getByRole('searchbox'), 'Ufer');
  await expect
    .element(page.getByTestId('address'))
    .toHaveTextContent('?page=1&order=desc&status=open&search=Ufer');
  await expect
    .poll(() => asked)
    .toEqual([
      '?page=3&search=&sort=number&order=desc&status=open',
      '?page=1&search=Ufer&sort=number&order=desc&status=open',
    ]);

  await page.getByLabelText('Sortieren nach').selectOptions('Adresse');
  await page.getByRole('button', { name: 'Weiter' }).click();
  await expect
    .poll(() => asked.slice(2))
    .toEqual([
      '?page=1&search=Ufer&sort=address&order=desc&status=open',
      '?page=2&search=Ufer&sort=address&order=desc&status=open',
    ]);
});
