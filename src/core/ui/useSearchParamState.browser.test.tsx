import { createMemoryRouter, RouterProvider } from 'react-router';
import { expect, it } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderForTest } from './renderForTest.ts';
import { useListPage } from './useListPage.ts';
import { useSearchParamState } from './useSearchParamState.ts';

it.each([
  ['page=3&search=a%20b', '3 "a b"'],
  ['page=0&search=', '1 ""'],
  ['page=-2', '1 "all"'],
  ['page=2.5', '1 "all"'],
  ['page=two', '1 "all"'],
  ['page=9007199254740993', '1 "all"'],
  ['page=', '1 "all"'],
])('reads the address parameters %j as %s', async (query, expected) => {
  showListAt(`/list?${query}`);
  await expect.element(page.getByRole('status')).toHaveTextContent(expected);
});

it('changing a setting keeps the others, returns to page 1 and adds nothing to the history', async () => {
  const router = showListAt('/list?page=4&status=ACTIVE');
  await page.getByText('search').click();
  await expect.poll(() => router.state.location.search).toBe('?page=1&status=ACTIVE&search=kabel');
  await router.navigate(-1);
  await expect.poll(() => router.state.location.pathname).toBe('/before');
});

it('keeps both of two settings that change at the same time', async () => {
  const router = showListAt('/list?page=4');
  await page.getByText('both').click();
  await expect.poll(() => router.state.location.search).toBe('?page=1&search=kabel&status=ACTIVE');
});

it('keeps every letter that is typed fast, also in the middle of the text', async () => {
  const router = showListAt('/list');
  const field = page.getByRole('searchbox');
  await userEvent.click(field);
  await userEvent.keyboard('ahrt{ArrowLeft}{ArrowLeft}{ArrowLeft}{ArrowLeft}F');
  await expect.element(field).toHaveValue('Fahrt');
  await expect.poll(() => router.state.location.search).toBe('?typed=Fahrt&page=1');

  await router.navigate('/list?typed=elsewhere');
  await expect.element(field).toHaveValue('elsewhere');
});

/** The history has another address before this one. */
function showListAt(address: string) {
  const router = createMemoryRouter([{ path: '*', Component: List }], {
    initialEntries: ['/before', address],
  });
  renderForTest(<RouterProvider router={router} />);
  return router;
}

function List() {
  const [pageNumber] = useListPage();
  const [search, setSearch] = useSearchParamState('search', 'all');
  const [, setStatus] = useSearchParamState('status');
  const [typed, setTyped] = useSearchParamState('typed');
  return (
    <>
      <p role="status">
        {pageNumber} {JSON.stringify(search)}
      </p>
      <input type="search" value={typed} onChange={({ target }) => setTyped(target.value)} />
      <button type="button" onClick={() => setSearch('kabel')}>
        search
      </button>
      <button
        type="button"
        onClick={() => {
          setSearch('kabel');
          setStatus('ACTIVE');
        }}
      >
        both
      </button>
    </>
  );
}
