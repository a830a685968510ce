import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { ApiError } from '../../core/api/ApiError.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { useNavigationProjects } from '../hooks/useNavigationProjects.ts';
import { useOfflineAwareQuery } from '../hooks/useOfflineAwareQuery.ts';
import { useOfflineData } from '../hooks/useOfflineData.ts';
import { renderWithLayer } from '../testing/renderWithLayer.tsx';
import {
  ISSUED_AT,
  testId,
  testObject,
  testOperation,
  testPackage,
  USER_ID,
} from '../testing/workFixtures.ts';
import { LocalDataBanner } from './LocalDataBanner.tsx';
import { OfflineDataProvider } from './OfflineDataProvider.tsx';

const stored = testPackage([[testObject('kvz'), {}]]);
const comment = testOperation(1, {
  operationType: 'COMMENT',
  objectType: 'Kvz',
  objectId: testObject('kvz').id,
  payload: { text: 'done' },
});

function Contents() {
  const { ready, packages, operations } = useOfflineData();
  return <p>{ready ? `${packages.length} packages, ${operations.length} operations` : 'not ready'}</p>;
}

test('provides the viewer’s usable packages and queue, but no data of a locked vault', async () => {
  const { device, raise, show } = renderWithLayer(
    <OfflineDataProvider viewerId={USER_ID} localOnly>
      <Contents />
    </OfflineDataProvider>,
    {
      packages: [
        stored,
        { ...stored, deleted: true },
        { ...stored, revoked: true },
        { ...stored, expiresAt: '2026-01-01T00:00:00Z' },
      ],
    },
  );
  await expect.element(page.getByText('1 packages, 0 operations')).toBeVisible();
  device.operations = [comment];
  raise('nrv:offline-queue-updated');
  await expect.element(page.getByText('1 packages, 1 operations')).toBeVisible();

  show(
    <OfflineDataProvider viewerId="somebody-else" localOnly>
      <Contents />
    </OfflineDataProvider>,
  );
  await expect.element(page.getByText('not ready')).toBeVisible();
  show(
    <OfflineDataProvider viewerId={USER_ID} localOnly>
      <Contents />
    </OfflineDataProvider>,
  );
  await expect.element(page.getByText('1 packages')).toBeVisible();
  device.vaultUserId = '';
  raise('nrv:offline-lock');
  await expect.element(page.getByText('not ready')).toBeVisible();
});

test('is ready but provides no data if the queue can’t be read', async () => {
  renderWithLayer(
    <OfflineDataProvider viewerId={USER_ID} localOnly>
      <Contents />
      <LocalDataBanner />
    </OfflineDataProvider>,
    { packages: [stored] },
    { listOperations: () => Promise.reject(new Error('OFFLINE_SCHEMA_BLOCKED')) },
  );
  await expect.element(page.getByText('0 packages, 0 operations')).toBeVisible();
  await expect.element(page.getByRole('status')).toHaveTextContent('Noch keine Projekte auf diesem Gerät');
});

function Projects() {
  const { data, isPending } = useNavigationProjects({ id: USER_ID });
  return <p>{isPending ? 'pending' : data?.map(({ name }) => name).join() || 'none'}</p>;
}

test('projects come from the device while the server can’t be used', async () => {
  const { device, raise } = renderWithLayer(
    <OfflineDataProvider viewerId={USER_ID} localOnly>
      <Projects />
    </OfflineDataProvider>,
    { vaultUserId: '' },
  );
  await expect.element(page.getByText('pending')).toBeVisible();
  device.vaultUserId = USER_ID;
  raise();
  await expect.element(page.getByText('none')).toBeVisible();
  device.packages = [stored];
  raise();
  await expect.element(page.getByText('Ausbau Nordstadt')).toBeVisible();
});

test('projects keep their order when the device’s data replaces the server’s', async () => {
  const members = { locality: '', description: null, status: 'ACTIVE', version: 1 } as const;
  const projects = ['Ortsnetz 10', 'Auenviertel', 'Ortsnetz 9'].map((name) => ({
    ...{ id: testId(name), name, createdAt: ISSUED_AT, updatedAt: ISSUED_AT },
    ...members,
  }));
  vi.stubGlobal('fetch', async () => Response.json({ items: projects, total: projects.length }));
  const list = (localOnly: boolean) => (
    <OfflineDataProvider viewerId={USER_ID} localOnly={localOnly}>
      <LocalDataBanner />
      <Projects />
    </OfflineDataProvider>
  );
  const packages = projects.toReversed().map((project) => ({ ...stored, project }));
  const { show } = renderWithLayer(list(false), { packages }, { refreshStoredProjects: () => {} });
  const inOrder = page.getByText('Auenviertel,Ortsnetz 9,Ortsnetz 10');
  await expect.element(inOrder).toBeVisible();
  show(list(true));
  await expect.element(page.getByText('Offline verfügbar')).toBeVisible();
  await expect.element(inOrder).toBeVisible();
});

interface SiteProps {
  readonly site: string;
  readonly fetchWork: () => Promise<string>;
}

function Site({ site, fetchWork }: SiteProps) {
  const { data, error, isFetching, refetch } = useOfflineAwareQuery(
    { queryKey: queryKeys.workSummary(site), queryFn: fetchWork, refetchInterval: false },
    () => `device’s ${site}`,
  );
  const state = [data ?? 'nothing', error?.message ?? 'no error', isFetching ? 'fetching' : 'idle'];
  return (
    <button type="button" onClick={() => void refetch()}>
      {state.join(', ')}
    </button>
  );
}

test('keeps the device’s data while a failed request is retried, but not after a refusal', async () => {
  const unanswered = new ApiError(503, 'UNAVAILABLE');
  const requests: PromiseWithResolvers<string>[] = [];
  const fetchWork = () => {
    const request = Promise.withResolvers<string>();
    requests.push(request);
    return request.promise;
  };
  const nextRequest = () => vi.waitFor(() => requests.shift() ?? Promise.reject(new Error('No request')));
  const at = (site: string, localOnly = false) => (
    <OfflineDataProvider viewerId={USER_ID} localOnly={localOnly}>
      <Site site={site} fetchWork={fetchWork} />
    </OfflineDataProvider>
  );
  const { show } = renderWithLayer(at('north'), { packages: [stored] });
  const state = page.getByRole('button');
  await expect.element(state).toHaveTextContent('nothing, no error, fetching');
  (await nextRequest()).reject(unanswered);
  await expect.element(state).toHaveTextContent('device’s north, UNAVAILABLE, idle');
  await state.click();
  await expect.element(state).toHaveTextContent('device’s north, UNAVAILABLE, fetching');
  (await nextRequest()).reject(unanswered);
  await expect.element(state).toHaveTextContent('device’s north, UNAVAILABLE, idle');

  show(at('south'));
  await expect.element(state).toHaveTextContent('nothing, no error, fetching');
  await nextRequest();
  show(at('north'));
  await expect.element(state).toHaveTextContent('device’s north, UNAVAILABLE, fetching');
  (await nextRequest()).reject(unanswered);
  await expect.element(state).toHaveTextContent('device’s north, UNAVAILABLE, idle');
  show(at('north', true));
  await expect.element(state).toHaveTextContent('device’s north, no error, idle');
  show(at('north'));
  await expect.element(state).toHaveTextContent('device’s north, no error, fetching');

  (await nextRequest()).reject(new ApiError(403, 'FORBIDDEN'));
  await expect.element(state).toHaveTextContent('nothing, FORBIDDEN, idle');
  await state.click();
  await expect.element(state).toHaveTextContent('nothing, no error, fetching');
  (await nextRequest()).resolve('server’s north');
  await expect.element(state).toHaveTextContent('server’s north, no error, idle');
});

function Work({ fetchWork }: { readonly fetchWork: () => Promise<string> }) {
  return (
    <p>
      {
        useOfflineAwareQuery(
          { queryKey: queryKeys.workSummary('site'), queryFn: fetchWork },
          () => 'from the device',
        ).data
      }
    </p>
  );
}

test('refetches server data once after a sync run that has delivered something', async () => {
  const fetchWork = vi.fn(async () => 'from the server');
  const work = (localOnly: boolean) => (
    <OfflineDataProvider viewerId={USER_ID} localOnly={localOnly}>
      <Work fetchWork={fetchWork} />
    </OfflineDataProvider>
  );
  const { device, raise, show } = renderWithLayer(work(false));
  await expect.element(page.getByText('from the server')).toBeVisible();

  const run = (lastSyncedCount: number) => {
    device.syncState = { ...device.syncState, syncing: true, lastSyncedCount: 0 };
    raise();
    device.syncState = { ...device.syncState, syncing: false, lastSyncedCount };
    raise();
    raise();
  };
  run(0);
  expect(fetchWork).toHaveBeenCalledTimes(1);
  run(2);
  await expect.poll(() => fetchWork).toHaveBeenCalledTimes(2);

  show(work(true));
  await expect.element(page.getByText('from the device')).toBeVisible();
  run(2);
  expect(fetchWork).toHaveBeenCalledTimes(2);
  show(work(false));
  await expect.poll(() => fetchWork).toHaveBeenCalledTimes(3);
});
