import { QueryClient, type QueryKey, QueryObserver } from '@tanstack/react-query';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { networkStatus } from '../platform/networkStatus.ts';
import { ApiError } from './ApiError.ts';
import { type ApiPath, apiPath } from './apiPath.ts';
import { type QueryFamily, queryFamily, queryKeys } from './queryKeys.ts';
import { longList } from './readQuery.ts';
import {
  type Changed,
  refreshAfterWrite,
  refreshPhotoQueries,
  refreshProjectQueries,
  refreshQueryFamilies,
  staleRezizTopics,
} from './refreshQueries.ts';
import { refreshTable } from './refreshTable.ts';

it.each([
  [
    'a project',
    refreshProjectQueries,
    'comments history kvz kvzs members project project-map project-map-counts projects summary work work-summary',
  ],
  [
    'a new or renamed closure',
    refreshQueryFamilies,
    'cables-count history muffe muffeComments muffen objectSearch project-map project-map-counts reziz schacht schachts work work-summary works',
  ],
  ['a photo', (cache: QueryClient) => refreshPhotoQueries(cache, 'p'), 'photos photos-count'],
])('a write to %s refreshes all data that shows it', async (_what, refresh, families) => {
  const { cache, listRefetched } = showFamilies();
  await refresh(cache);
  expect(listRefetched()).toBe(families);
});

it.each([
  ['after a write to a closure, other screens refetch their data when they are opened', null],
  [
    'if the server is unreachable, nothing is refetched before the next screen',
    new ApiError(0, 'NETWORK_ERROR'),
  ],
])('%s', async (_what, error) => {
  const cache = new QueryClient();
  const others = [queryKeys.kvz('p', 'k'), queryKeys.projectComments('p'), queryKeys.documents('p', 1)];
  for (const key of [queryKeys.session(), ...others]) cache.setQueryData(key, {});
  const refetched = show(cache, [queryKeys.muffe('p', 'm')]);
  await refreshAfterWrite(cache, 'closureComment', apiPath`/projects/p/muffen/m/comments`, error);
  expect(others.map((key) => cache.getQueryState(key)?.isInvalidated)).toEqual([true, true, true]);
  expect(cache.getQueryState(queryKeys.session())?.isInvalidated).toBe(false);
  expect(refetched).toEqual([]);
});

describe('a write to a cable', () => {
  const path = apiPath`/projects/p/cables/c/ends/A`;

  it('refreshes the stock, the cabinets, the closures and the project’s search, even if it is refused', async () => {
    const { cache, listRefetched } = showFamilies();
    const elsewhere = show(cache, [queryFamily('objectSearch', 'other project')]);
    await refreshAfterWrite(cache, 'fibre', path, new ApiError(409, 'STALE_WRITE'));
    expect(listRefetched()).toBe(
      'cables-count history kvz materials muffe muffeComments muffen objectSearch project-map project-map-counts reziz works',
    );
    expect(elsewhere).toEqual([]);
  });

  it.each([
    apiPath`/projects/p/cables`,
    apiPath`/projects/p/pops/o/cables`,
    apiPath`/projects/p/connections/c/transfer-to-pop`,
  ])('refreshes the connected cabinets if it creates or moves the cable (%s)', async (where) => {
    const { cache, listRefetched } = showFamilies();
    await refreshAfterWrite(cache, 'fibre', where, null);
    expect(listRefetched()).toMatch(/\bkvz\b/);
  });

  it('refetches nothing while the browser is offline', async () => {
    vi.spyOn(networkStatus, 'isOnline').mockReturnValueOnce(false);
    const { cache, listRefetched } = showFamilies();
    await refreshAfterWrite(cache, 'fibre', path, null);
    expect(listRefetched()).toBe('');
  });
});

it.each([
  ['a write to a cabinet’s cassettes', afterWrite('cabinetCassettes', apiPath`/projects/p/kvz/k/cassettes`)],
  [
    'a write to a closure’s cassettes or cable lengths',
    afterWrite('closure', apiPath`/projects/p/muffen/m/cassettes`),
  ],
  ['a write to the marker or drum of a cable', afterWrite('fibre', apiPath`/projects/p/cables/c/ends/A`)],
  ['a write to the company’s drums', afterWrite('stock', apiPath`/materials/drums`)],
  ['a correction', afterWrite('correction', apiPath`/projects/p/editing/Cable/c`)],
  ['a delivery by a crew', (cache: QueryClient) => refreshQueryFamilies(cache, refreshTable.delivery)],
])('%s refreshes the stock of the company and of a single project', async (_what, refresh) => {
  const cache = new QueryClient();
  const stocks = [queryKeys.materials(), queryKeys.materials('p')];
  const refetched = show(cache, stocks);
  await refresh(cache);
  expect(refetched).toEqual(stocks);
});

it('a write to a splice refreshes only the "reziz" topics that it changes, and those of planning', async () => {
  const cache = new QueryClient();
  const changed = [queryKeys.reziz('planning-workspace', 'p', 'n'), queryKeys.reziz('popTasks', 'n', 1)];
  const refetched = show(cache, [...changed, queryKeys.reziz('popTubes', 'n', 1)]);
  await refreshAfterWrite(cache, 'fibre', apiPath`/projects/p/splice-assignments/s/progress`, null);
  expect(refetched).toEqual(changed);
});

it.each([
  ['a delivery by a crew', (cache: QueryClient) => refreshQueryFamilies(cache, refreshTable.delivery)],
  ['a splice completed online', afterWrite('spliceWork', apiPath`/projects/p/splice-assignments/s/progress`)],
  ['the approval of a plan', afterWrite('fibre', apiPath`/projects/p/splice-plans/n/approve`)],
  ['the allocation of a reserve tube', afterWrite('splicePlan', apiPath`/projects/p/reserve-allocation`)],
])('%s refreshes the signal paths', async (_what, refresh) => {
  const cache = new QueryClient();
  const paths = queryKeys.routeTrace('p', 'Kvz', 'k');
  const refetched = show(cache, [paths]);
  await refresh(cache);
  expect(refetched).toEqual([paths]);
});

it.each([
  ['a new cable', afterWrite('fibre', apiPath`/projects/p/cables`)],
  ['an allocated reserve', afterWrite('splicePlan', apiPath`/projects/p/reserve-allocation`)],
  ['a correction', afterWrite('correction', apiPath`/projects/p/editing/Cable/c`)],
])('%s doesn’t wait for the list of all cables, but refetches it', async (_what, refresh) => {
  const cache = new QueryClient();
  const queryKey = queryKeys.reziz('cable-directory', 'p');
  let finish = (_cables: unknown) => {};
  const queryFn = () =>
    new Promise((resolve) => {
      finish = resolve;
    });
  cache.setQueryData(queryKey, 'old');
  const fresh = Number.POSITIVE_INFINITY;
  const list = new QueryObserver(cache, { ...longList, queryKey, queryFn, staleTime: fresh });
  onTestFinished(list.subscribe(() => undefined));
  const refetched = show(cache, [queryKeys.reziz('cable', 'c')]);
  await refresh(cache);
  expect(refetched).toHaveLength(1);
  expect(cache.getQueryData(queryKey)).toBe('old');
  finish('new');
  await vi.waitFor(() => expect(cache.getQueryData(queryKey)).toBe('new'));
});

function afterWrite(changed: Changed, path: ApiPath) {
  return (cache: QueryClient) => refreshAfterWrite(cache, changed, path, null);
}

/** Shows these queries on a screen, and returns those that are refetched from then on. */
function show(cache: QueryClient, keys: readonly QueryKey[]): readonly QueryKey[] {
  const refetched: QueryKey[] = [];
  for (const queryKey of keys) {
    cache.setQueryData(queryKey, {});
    const queryFn = () => {
      refetched.push(queryKey);
      return {};
    };
    const shown = new QueryObserver(cache, { queryKey, queryFn, staleTime: Number.POSITIVE_INFINITY });
    onTestFinished(shown.subscribe(() => undefined));
  }
  return refetched;
}

function showFamilies() {
  const cache = new QueryClient();
  const families: readonly QueryFamily[] = [
    ...(['auth', 'cables-count', 'comments', 'history', 'kvz', 'kvzs', 'materials', 'members'] as const),
    ...(['muffe', 'muffeComments', 'muffen', 'objectSearch', 'photos', 'photos-count', 'project'] as const),
    ...([
      'project-map',
      'project-map-counts',
      'projects',
      'remaining-work',
      'reziz',
      'schacht',
      'schachts',
    ] as const),
    ...(['summary', 'work', 'work-summary', 'works'] as const),
  ];
  const refetched = show(
    cache,
    families.map((family) => queryFamily(family, 'p')),
  );
  const listRefetched = () => [...new Set(refetched.map(([family]) => family))].sort().join(' ');
  return { cache, listRefetched };
}

const pop = '/projects/p/pop-splice-plans/n';
const muffe = '/projects/p/splice-plans/n';

it.each([
  ['/projects/p/splice-assignments/s/progress', 'plan tasks pop popPlan popTasks evs'],
  [`${muffe}/assignments`, 'plan tasks freeTubes reserveTubes'],
  [`${muffe}/reserves/r`, 'plan tasks freeTubes reserveTubes'],
  [`${muffe}/cables/c`, 'plan tasks freeTubes reserveTubes'],
  [muffe, 'plan'],
  [`${pop}/assignments`, 'popPlan popTasks popTubes popReserveTubes evsPicker'],
  [`${pop}/assignments/a`, 'popPlan popTasks popTubes popReserveTubes evsPicker'],
  [`${pop}/auto-assign/save`, 'popPlan popTasks popTubes popReserveTubes evsList evsSelect evs evsPicker'],
  [`${pop}/reserves`, 'popPlan popTubes popReserveTubes'],
  [`${pop}/cables/c`, 'popPlan popTubes popReserveTubes'],
  [`${pop}/approve`, 'pop popPlans popPlan popTasks evs'],
  [`${pop}/revisions`, 'popPlans popPlan'],
  [`${pop}/validate`, 'popPlan'],
  ['/projects/p/pops/o/splice-plans', 'popPlans'],
  ['/projects/p/pops/o/comments/c', 'popComments'],
  ['/projects/p/pops/o/evs/e', 'evsList evsSelect evs evsPicker'],
  ['/projects/p/source-documents', 'sourceDocs'],
  // No pattern matches these paths, so all topics are refreshed.
  [`${muffe}/approve`, undefined],
  ['/projects/p/muffen/m/splice-plans', undefined],
  ['/projects/p/pops', undefined],
  ['/projects/p/pops/o/cables', undefined],
  ['/projects/p/pops/o/evs/e/cassettes', undefined],
  ['/projects/p/cables/c/ends/A', undefined],
])('a write to %s refreshes the "reziz" topics %s', (path, topics) => {
  expect(staleRezizTopics(path)?.join(' ')).toBe(topics);
});
