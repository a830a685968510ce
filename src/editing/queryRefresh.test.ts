/*
 * Checks which cache entries go stale after a write, and how a plan that comes as an answer is put
 * into the cache. Most tests fill a cache with one entry for each of many families, run a refresh
 * and compare the sorted names of the stale ones. Nothing observes these entries, so invalidating
 * them only marks them and fetches nothing. The plan tests compare the cached data itself.
 */
import { QueryClient } from '@tanstack/react-query';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { ApiError } from '../core/api/ApiError.ts';
import { networkNotice } from '../core/platform/networkNotice.ts';
import { queryKeys, refreshProjectQueries, refreshQueryFamilies } from './queryKeys.ts';
import { refreshAfterWrite } from './refreshAfterWrite.ts';
import { storePlanAnswer } from './storePlanAnswer.ts';

const uuid = (digit: number) => `00000000-0000-4000-8000-00000000000${digit}`;

// Undoes the replaced isOnline, or the tests that follow would run as if offline.
afterEach(() => {
  vi.restoreAllMocks();
});

it.each([
  [
    'a project',
    refreshProjectQueries,
    'comments history kvz kvzs members project projects summary work work-summary',
  ],
  [
    'a new or renamed closure',
    refreshQueryFamilies,
    'history muffe muffeComments muffen objectSearch reziz schacht schachts work work-summary works',
  ],
])('a write to %s refreshes what shows it', async (_what, refresh, families) => {
  const cache = fillCache();
  await refresh(cache);
  // The whole string is compared, so a family refreshed needlessly fails the test just like a
  // forgotten one.
  expect(staleFamilies(cache)).toBe(families);
});

describe('a write to a cable', () => {
  // Split at the slashes, this gives '', 'projects', 'p' and so on. The third part, 'p', is the
  // project whose search is refreshed, and fillCache uses it as the second part of its keys.
  const path = '/projects/p/cables/c/ends/A';

  it('refreshes the stock, the cabinets, the closures and this project’s search, after a refusal too', async () => {
    const cache = fillCache();
    cache.setQueryData(['objectSearch', 'other project'], {});
    // Status 409 is an answer from the server, so the full refresh runs; only status 0 counts as
    // no answer.
    await refreshAfterWrite(cache, path, new ApiError(409, 'STALE_WRITE'));
    expect(staleFamilies(cache)).toBe(
      'history kvz materials muffe muffeComments muffen objectSearch reziz works',
    );
    expect(cache.getQueryState(['objectSearch', 'other project'])?.isInvalidated).toBe(false);
  });

  it('asks an absent server for nothing', async () => {
    const cache = fillCache();
    // Status 0 leads to the short path, which marks just the two families 'reziz' and 'muffe'.
    await refreshAfterWrite(cache, path, new ApiError(0, 'NETWORK_ERROR'));
    expect(staleFamilies(cache)).toBe('muffe reziz');

    // Needs a new cache, since the entries of the first are already stale. Here the write has no
    // error, and being offline alone must lead to the same result.
    const offline = fillCache();
    vi.spyOn(networkNotice, 'isOnline').mockReturnValue(false);
    await refreshAfterWrite(offline, path, null);
    expect(staleFamilies(offline)).toBe('muffe reziz');
  });
});

it('refreshes only the topics that a write to a splice touches', async () => {
  const cache = new QueryClient();
  // The topic is the second part of the key, and the refresh chooses by it. Both entries belong to
  // the same family, so choosing by family alone would mark both.
  cache.setQueryData(queryKeys.reziz('popTasks', 'n', 1), {});
  cache.setQueryData(queryKeys.reziz('popTubes', 'n', 1), {});
  await refreshAfterWrite(cache, '/projects/p/splice-assignments/s/progress', null);
  expect(cache.getQueryState(queryKeys.reziz('popTasks', 'n', 1))?.isInvalidated).toBe(true);
  expect(cache.getQueryState(queryKeys.reziz('popTubes', 'n', 1))?.isInvalidated).toBe(false);
});

describe('a plan that comes as an answer', () => {
  const plan = {
    id: uuid(1),
    projectId: uuid(2),
    popId: uuid(3),
    version: 2,
    revision: 2,
    status: 'APPROVED',
    distributionConfirmed: true,
    note: null,
    active: true,
    required: 0,
    completed: 0,
    cables: [],
  };
  const list = queryKeys.reziz('popPlans', plan.popId, 1);
  // The first row is the answered plan in its earlier state, the second the revision in force
  // until now.
  const revisions = [
    { id: plan.id, status: 'DRAFT', active: false },
    { id: uuid(4), status: 'APPROVED', active: true },
  ];

  it('shows at once, and alone is in force', async () => {
    const cache = new QueryClient();
    cache.setQueryData(list, { items: revisions, total: 2 });
    await storePlanAnswer(cache, plan);
    expect(cache.getQueryData(queryKeys.reziz('popPlan', plan.id))).toEqual(plan);
    // The answered plan's row takes over its status and becomes active, while the other row keeps
    // its status and loses only its active flag. The total stays 2.
    expect(cache.getQueryData(list)).toEqual({
      items: [
        { id: plan.id, status: 'APPROVED', active: true },
        { id: uuid(4), status: 'APPROVED', active: false },
      ],
      total: 2,
    });
  });

  it('leaves the plan in force alone while it is a draft', async () => {
    const cache = new QueryClient();
    cache.setQueryData(list, { items: revisions, total: 2 });
    await storePlanAnswer(cache, { ...plan, status: 'DRAFT', active: false });
    // The draft equals its row in the list, so a change could only come from wrongly deactivating
    // the other revision.
    expect(cache.getQueryData(list)).toEqual({ items: revisions, total: 2 });
  });
});

/**
 * Includes 'auth' and 'remaining-work', which none of the expected lists name, to show that a
 * refresh leaves unrelated entries alone.
 */
function fillCache(): QueryClient {
  const cache = new QueryClient();
  const families = [
    ...['auth', 'comments', 'history', 'kvz', 'kvzs', 'materials', 'members', 'muffe', 'muffeComments'],
    ...['muffen', 'objectSearch', 'project', 'projects', 'remaining-work', 'reziz', 'schacht', 'schachts'],
    ...['summary', 'work', 'work-summary', 'works'],
  ];
  for (const family of families) cache.setQueryData([family, 'p'], {});
  return cache;
}

/**
 * Names a family once for each stale entry, so two stale searches would give 'objectSearch' twice.
 */
function staleFamilies(cache: QueryClient): string {
  const stale = cache.getQueryCache().findAll({ predicate: ({ state }) => state.isInvalidated });
  return stale
    .map(({ queryKey }) => queryKey[0])
    .sort()
    .join(' ');
}
