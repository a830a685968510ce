import { useState } from 'react';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { expect, it } from 'vitest';
import { page as screen } from 'vitest/browser';
import { cutPage, PagedList } from './PagedList.tsx';
import { showForTest } from './showForTest.ts';
import { useListPage } from './useListPage.ts';

it('leads from a page that has lost its last row to the last one, and leaves no blank page behind', async () => {
  const router = createMemoryRouter([{ path: '*', Component: List }], {
    initialEntries: ['/before', '/list?page=3'],
  });
  showForTest(<RouterProvider router={router} />);
  await screen.getByRole('button', { name: 'row 51' }).click();
  await expect.element(screen.getByRole('button', { name: 'row 50' })).toBeVisible();
  expect(router.state.location.search).toBe('?page=2');
  await router.navigate(-1);
  await expect.poll(() => router.state.location.pathname).toBe('/before');
});

function List() {
  const [page, setPage] = useListPage();
  const [rows, setRows] = useState(() => Array.from({ length: 51 }, (_, index) => `row ${index + 1}`));
  const query = { data: cutPage(rows, page), error: null, isFetching: false };
  return (
    <PagedList query={query} page={page} onPage={setPage}>
      {(shown) =>
        shown.map((row) => (
          <button key={row} type="button" onClick={() => setRows(rows.filter((other) => other !== row))}>
            {row}
          </button>
        ))
      }
    </PagedList>
  );
}
