import { useState } from 'react';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { expect, it } from 'vitest';
import { page as screen } from 'vitest/browser';
import { cutPage, PagedList } from './PagedList.tsx';
import { renderForTest } from './renderForTest.ts';
import { useListPage } from './useListPage.ts';
import { useSearchParamState } from './useSearchParamState.ts';

it('goes to the last page if the current page has lost its last row, and keeps no empty page in the history', async () => {
  const router = showListAt('/list?page=6');
  await screen.getByRole('button', { name: 'row 126' }).click();
  await expect.element(screen.getByRole('button', { name: 'row 125' })).toBeVisible();
  expect(router.state.location.search).toBe('?page=5');
  await router.navigate(-1);
  await expect.poll(() => router.state.location.pathname).toBe('/before');
});

it('shows the results of a search from page 1, and restores page and search after Back', async () => {
  const router = showListAt('/list?page=5');
  const readAddress = () => router.state.location.search;
  // 38 rows match, none of them on the page where the search starts.
  await screen.getByRole('searchbox').fill('row 1');
  await expect.element(screen.getByText('row 1', { exact: true })).toBeVisible();
  expect(readAddress()).toBe('?page=1&search=row+1');
  await screen.getByRole('button', { name: 'Weiter' }).click();
  await expect.poll(readAddress).toBe('?page=2&search=row+1');

  await router.navigate('/record');
  await router.navigate(-1);
  await expect.element(screen.getByText('row 126')).toBeVisible();
  await expect.element(screen.getByRole('searchbox')).toHaveValue('row 1');
  await router.navigate(-1);
  await expect.element(screen.getByText('row 1', { exact: true })).toBeVisible();
  await router.navigate(1);
  await expect.element(screen.getByText('row 126')).toBeVisible();
});

it('keeps a search that changes at the same time as the page', async () => {
  const router = showListAt('/list?page=4');
  await screen.getByText('search and turn').click();
  await expect.poll(() => router.state.location.search).toBe('?page=2&search=row+1');
});

/** The history has another address before this one. */
function showListAt(address: string) {
  const router = createMemoryRouter(
    [
      { path: '/record', element: <p>a record</p> },
      { path: '*', Component: List },
    ],
    { initialEntries: ['/before', address] },
  );
  renderForTest(<RouterProvider router={router} />);
  return router;
}

function List() {
  const [page, setPage] = useListPage();
  const [search, setSearch] = useSearchParamState('search');
  const [rows, setRows] = useState(() => Array.from({ length: 126 }, (_, index) => `row ${index + 1}`));
  const found = rows.filter((row) => row.startsWith(search));
  const query = { data: cutPage(found, page), error: null, isFetching: false };
  return (
    <>
      <PagedList query={query} page={page} onPage={setPage} search={{ value: search, onChange: setSearch }}>
        {(shown) =>
          shown.map((row) => (
            <button key={row} type="button" onClick={() => setRows(rows.filter((other) => other !== row))}>
              {row}
            </button>
          ))
        }
      </PagedList>
      <button
        type="button"
        onClick={() => {
          setSearch('row 1');
          setPage(2);
        }}
      >
        search and turn
      </button>
    </>
  );
}
