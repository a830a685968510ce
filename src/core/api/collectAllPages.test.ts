import { describe, expect, it, vi } from 'vitest';
import { apiPath } from './apiPath.ts';
import { collectAllPages, fetchAllPages } from './collectAllPages.ts';

const path = apiPath`/projects`;
const pageSize = 25;

describe('collectAllPages', () => {
  it('reads page after page until all rows are there', async () => {
    const fetchPage = serve(() => rowsUpTo(60));
    expect(await collectAllPages(apiPath`/work?kind=${'Pop'}`, 'items', fetchPage)).toEqual(rowsUpTo(60));
    expect(fetchPage.mock.calls.flat()).toEqual([
      '/work?kind=Pop&page=1',
      '/work?kind=Pop&page=2',
      '/work?kind=Pop&page=3',
    ]);
  });

  it('asks once for an empty list', async () => {
    const fetchPage = vi.fn(async () => ({ objects: [], total: 0 }));
    expect(await collectAllPages(path, 'objects', fetchPage)).toEqual([]);
    expect(fetchPage).toHaveBeenCalledOnce();
  });

  it('follows a list that grows meanwhile', async () => {
    const fetchPage = serve((request) => rowsUpTo(request < 2 ? 30 : 55));
    expect(await collectAllPages(path, 'items', fetchPage)).toHaveLength(55);
  });

  it('reads the list again when a row moved out of sight, and counts one that came twice once', async () => {
    // After the first page a row is put in front: the last one of that page comes again, the new one is missing.
    const grown = [{ id: 0 }, ...rowsUpTo(30)];
    const fetchPage = serve((request) => (request === 1 ? rowsUpTo(30) : grown));
    expect(await collectAllPages(path, 'items', fetchPage)).toEqual(grown);
    expect(fetchPage).toHaveBeenCalledTimes(5);
  });

  it('gives up on a list that stays short of its total', async () => {
    const fetchPage = vi.fn(async () => ({ items: [], total: 3 }));
    await expect(collectAllPages(path, 'items', fetchPage)).rejects.toMatchObject({
      status: 409,
      code: 'IMPORT_PROJECT_LIMIT',
    });
    expect(fetchPage).toHaveBeenCalledTimes(2);
  });

  it('asks for 400 pages at most', async () => {
    let id = 0;
    const fetchPage = vi.fn(async () => {
      id += 1;
      return { items: [{ id }], total: 1_000 };
    });
    await expect(collectAllPages(path, 'items', fetchPage)).rejects.toThrow('IMPORT_PROJECT_LIMIT');
    expect(fetchPage).toHaveBeenCalledTimes(400);
  });

  it('fails when the answer has no such list, or rows without their number', async () => {
    await expect(collectAllPages(path, 'objects', async () => ({ items: [], total: 0 }))).rejects.toThrow();
    await expect(collectAllPages(path, 'items', async () => ({ items: [{ id: 1 }] }))).rejects.toThrow();
    expect(await collectAllPages(path, 'items', async () => ({ items: [] }))).toEqual([]);
  });
});

it('fetchAllPages takes no part for the whole', async () => {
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

/** Serves the rows that the list has when the given request (from 1) comes. */
function serve(rowsAt: (request: number) => readonly unknown[]) {
  let request = 0;
  return vi.fn(async (address: string) => {
    request += 1;
    const rows = rowsAt(request);
    const page = Number(/page=(\d+)/.exec(address)?.[1]);
    return { items: rows.slice((page - 1) * pageSize, page * pageSize), total: rows.length };
  });
}
