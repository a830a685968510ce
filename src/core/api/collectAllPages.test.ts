import { describe, expect, it, vi } from 'vitest';
import { apiPath } from './apiPath.ts';
import { collectAllPages, fetchAllPages } from './collectAllPages.ts';

const path = apiPath`/projects`;
const pageSize = 25;

describe('collectAllPages', () => {
  it('fetches pages until all rows have arrived', async () => {
    const fetchPage = serve(() => rowsUpTo(60));
    expect(await collectAllPages(apiPath`/work?kind=${'Pop'}`, 'items', fetchPage)).toEqual(rowsUpTo(60));
    expect(fetchPage.mock.calls.flat()).toEqual([
      '/work?kind=Pop&page=1',
      '/work?kind=Pop&page=2',
      '/work?kind=Pop&page=3',
    ]);
  });

  it('sends a single request for an empty list', async () => {
    const fetchPage = vi.fn(async () => ({ objects: [], total: 0 }));
    expect(await collectAllPages(path, 'objects', fetchPage)).toEqual([]);
    expect(fetchPage).toHaveBeenCalledOnce();
  });

  it('fetches the additional pages of a list that grows in the meantime', async () => {
    const fetchPage = serve((request) => rowsUpTo(request < 2 ? 30 : 55));
    expect(await collectAllPages(path, 'items', fetchPage)).toHaveLength(55);
  });

  it('reads the list again if a row was inserted in the meantime, and drops duplicates', async () => {
    // A row is inserted at the front after the first page was read: the last row of that page is sent again on the
    // second page, and the new row is missed.
    const grown = [{ id: 0 }, ...rowsUpTo(30)];
    const fetchPage = serve((request) => (request === 1 ? rowsUpTo(30) : grown));
    expect(await collectAllPages(path, 'items', fetchPage)).toEqual(grown);
    expect(fetchPage).toHaveBeenCalledTimes(5);
  });

  it('fails if the list still lacks rows after the second read', async () => {
    const fetchPage = vi.fn(async () => ({ items: [], total: 3 }));
    await expect(collectAllPages(path, 'items', fetchPage)).rejects.toMatchObject({
      status: 409,
      code: 'IMPORT_PROJECT_LIMIT',
    });
    expect(fetchPage).toHaveBeenCalledTimes(2);
  });

  it('fetches 400 pages at most', async () => {
    let id = 0;
    const fetchPage = vi.fn(async () => {
      id += 1;
      return { items: [{ id }], total: 1_000 };
    });
    await expect(collectAllPages(path, 'items', fetchPage)).rejects.toThrow('IMPORT_PROJECT_LIMIT');
    expect(fetchPage).toHaveBeenCalledTimes(400);
  });

  it('fails if the answer lacks the list, or has rows but no total', async () => {
    await expect(collectAllPages(path, 'objects', async () => ({ items: [], total: 0 }))).rejects.toThrow();
    await expect(collectAllPages(path, 'items', async () => ({ items: [{ id: 1 }] }))).rejects.toThrow();
    expect(await collectAllPages(path, 'items', async () => ({ items: [] }))).toEqual([]);
  });
});

it('fetchAllPages returns all rows, and fails if any are missing', async () => {
  expect(
    await fetchAllPages(
      path,
      serve(() => rowsUpTo(60)),
    ),
  ).toHaveLength(60);
  const fetchPage = vi.fn(async () => ({ items: [], total: 3 }));
  await expect(fetchAllPages(path, fetchPage)).rejects.toThrow(new Error('INCOMPLETE_DATA'));
  expect(fetchPage).toHaveBeenCalledOnce();
});

function rowsUpTo(count: number) {
  return Array.from({ length: count }, (_, index) => ({ id: index + 1 }));
}

/** Returns a `fetchPage` for a list whose rows depend on the number of the request, counted from 1. */
function serve(rowsAt: (request: number) => readonly unknown[]) {
  let request = 0;
  return vi.fn(async (address: string) => {
    request += 1;
    const rows = rowsAt(request);
    const page = Number(/page=(\d+)/.exec(address)?.[1]);
    return { items: rows.slice((page - 1) * pageSize, page * pageSize), total: rows.length };
  });
}
