import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { page as screen } from 'vitest/browser';
import { z } from 'zod';
import { queryKeys } from '../api/queryKeys.ts';
import { pageOf } from '../contracts/fields.ts';
import { PagedList } from './PagedList.tsx';
import { renderWithServer } from './renderWithServer.tsx';
import { typeFast } from './typeFast.ts';

const Rows = pageOf(z.object({ id: z.string() }));
const lost = new Response('', { status: 503 });

it('a list sends a single request for text that is typed fast, and returns to page 1', async () => {
  const asked: string[] = [];
  showList((to) => {
    asked.push(to);
    return to.includes('search=&') ? pageWith('M1') : pageWith('M12');
  });
  await expect.element(screen.getByText('M1', { exact: true })).toBeVisible();
  await screen.getByRole('button', { name: 'Weiter' }).click();
  await typeFast(screen.getByRole('searchbox'), 'M12');
  await expect.element(screen.getByText('M12')).toBeVisible();
  expect(asked).toEqual([
    'GET /list?search=&page=1',
    'GET /list?search=&page=2',
    'GET /list?search=M12&page=1',
  ]);
});

it('a list keeps its rows if a refresh fails, and its pager if a page fails, until a retry succeeds', async () => {
  const answers = [pageWith('M1'), lost, pageWith('M2'), lost.clone(), pageWith('M3')];
  showList(() => answers.shift());
  await screen.getByRole('button', { name: 'refresh' }).click();
  const retry = screen.getByRole('button', { name: 'Erneut versuchen' });
  await expect.element(retry).toBeVisible();
  await expect.element(screen.getByText('M1')).toBeVisible();
  await retry.click();
  await expect.element(screen.getByText('M2')).toBeVisible();
  await expect.element(retry).not.toBeInTheDocument();

  await screen.getByRole('button', { name: 'Weiter' }).click();
  await expect.element(retry).toBeVisible();
  await expect.element(screen.getByRole('button', { name: 'Zurück' })).toBeEnabled();
  await retry.click();
  await expect.element(screen.getByText('M3')).toBeVisible();
});

function pageWith(id: string) {
  return { items: [{ id }], total: 60, page: 1, pageSize: 25 };
}

function showList(answer: (to: string) => unknown) {
  renderWithServer(<List />, answer);
}

function List() {
  const [page, setPage] = useState(1);
  const [search, setSearch] = useState('');
  const query = useQuery({
    queryKey: queryKeys.employees(page, search),
    queryFn: async () => Rows.parse(await (await fetch(`/list?search=${search}&page=${page}`)).json()),
    placeholderData: keepPreviousData,
  });
  function find(text: string) {
    setSearch(text);
    setPage(1);
  }
  return (
    <>
      <button type="button" onClick={() => void query.refetch()}>
        refresh
      </button>
      <PagedList query={query} page={page} onPage={setPage} search={{ value: search, onChange: find }}>
        {(rows) => rows.map(({ id }) => <p key={id}>{id}</p>)}
      </PagedList>
    </>
  );
}
