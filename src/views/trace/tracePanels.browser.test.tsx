import type { ReactNode } from 'react';
import { describe, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { RouteStep, TracedRoute } from '../../core/contracts/routeTrace.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { OfflineDataContext } from '../../offline/hooks/useOfflineData.ts';
import { OfflineLayerContext } from '../../offline/hooks/useOfflineLayer.ts';
import { offlineLayer } from '../../offline/offlineLayer.ts';
import type { StoredPackage } from '../../offline/offlineTypes.ts';
import {
  PROJECT_ID,
  testAssignment,
  testCable,
  testId,
  testObject,
  testOperation,
  testPackage,
} from '../../offline/testing/workFixtures.ts';
import { BundleLayoutPanel } from './BundleLayoutPanel.tsx';
import { RouteTracePanel } from './RouteTracePanel.tsx';
import { testRoute, testTrace } from './traceFixture.ts';

const traced = { projectId: PROJECT_ID, kind: 'Kvz', objectId: testId('kvz') } as const;

it('shows a cabinet’s signal paths and its tubes with a single request', async () => {
  const answer = vi.fn((_to: string) => testTrace());
  const cables = { items: [], total: 0 };
  renderWithServer(
    <>
      <BundleLayoutPanel projectId={PROJECT_ID} kvzId={traced.objectId} />
      <RouteTracePanel {...traced} defaultOpen />
    </>,
    (to) => (to.includes('/cables') ? cables : answer(to)),
  );
  const steps = page.getByRole('listitem');
  await expect.element(steps.filter({ hasText: 'Aktuelles Objekt' })).toHaveTextContent(/^KVzKVz 7/);
  await expect
    .element(steps.filter({ hasText: '48F · Weiß · 120,5 m' }))
    .toHaveTextContent('MRV 14/3 · Schwarz · links');
  await expect.element(page.getByText('Nur Aufgaben des aktiven freigegebenen Plans')).toBeVisible();
  await expect.element(page.getByText('KVz 7 → PoP Aue · EVS 2 (3/A)')).toBeVisible();
  await expect.element(page.getByText('Bd 3 · EVS 2 (Info)')).toBeVisible();
  expect(answer).toHaveBeenCalledExactlyOnceWith(
    `GET /api/projects/${PROJECT_ID}/trace/Kvz/${traced.objectId}`,
  );
});

it('sends a single request once the panel is opened, and reports that the request failed', async () => {
  const answer = vi.fn(() => Response.json({ code: 'INTERNAL' }, { status: 500 }));
  renderWithServer(<RouteTracePanel {...traced} assignmentId="a" />, answer);
  await page.getByText('Signalweg (KVz').click();
  await expect
    .element(page.getByRole('alert'))
    .toHaveTextContent('Der Signalweg konnte nicht geladen werden.');
  expect(answer).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(/\?assignmentId=a$/));
});

it('asks the server even if the device can’t read its queue', async () => {
  const layer = {
    ...offlineLayer,
    getVaultUserId: () => testId('user'),
    listOperations: () => Promise.reject(new Error('OFFLINE_CORRUPT')),
  };
  renderWithServer(
    <OfflineLayerContext value={layer}>
      <RouteTracePanel {...traced} defaultOpen />
    </OfflineLayerContext>,
    () => testTrace(),
  );
  await expect.element(page.getByText('Aktueller Signalweg (Server)')).toBeVisible();
});

it('shows blocked and conflicting paths under the same filter', async () => {
  const statuses = ['COMPLETE', 'BLOCKED', 'CONFLICT', 'RESERVE', 'INCOMPLETE'];
  const routes = statuses.map((status) => testRoute(status, { status }));
  renderWithServer(<RouteTracePanel {...traced} defaultOpen />, () => testTrace({ routes }));
  await expect.element(page.getByText('Blockiert: 2')).toBeVisible();
  await page.getByRole('button', { name: 'Blockiert' }).click();
  await expect.element(page.getByText('Ohne KVz → Ohne PoP')).toHaveLength(2);
});

it('shows that a cabinet or a house has no light, even if all splices are done', async () => {
  const [{ steps, ...route }] = testTrace().routes as [TracedRoute];
  const [kvz, drop, muffe] = steps as [RouteStep, RouteStep, Extract<RouteStep, { type: 'MUFFE' }>];
  const keeper = { ...muffe, id: testId('m2'), label: 'S2 · M2', assignmentId: null, state: 'RESERVE' };
  const way = [drop, muffe, drop, keeper];
  const dark = { ...route, status: 'COMPLETE', pop: null, evs: null, warnings: [] };
  const routes = [
    { ...dark, id: 'cabinet', steps: [kvz, ...way] },
    { ...dark, id: 'house', kvz: null, steps: [{ ...keeper, house: 'Ahornweg 3' }, ...way] },
  ];
  renderWithServer(<RouteTracePanel {...traced} defaultOpen />, () => testTrace({ routes }));
  await expect.element(page.getByText('Abgeschlossen: 2')).toBeVisible();
  const card = (name: string) =>
    page.getByRole('group').filter({ hasText: new RegExp(`^${name} → Ohne PoP`) });
  for (const name of ['KVz 7', 'Ahornweg 3']) {
    await expect.element(card(name)).toHaveTextContent('ohne Licht · Reserve bei S2 · M2');
    await expect.element(card(name).getByText('Abgeschlossen', { exact: true })).not.toBeInTheDocument();
  }
  await expect.element(card('Ahornweg 3').getByRole('listitem').first()).toHaveTextContent(/^HAAhornweg 3$/);
});

it('keeps the filter when the panel is closed and opened again while the server fails', async () => {
  const assignments = [1, 2, 3].map((number) =>
    testAssignment(`s${number}`, { sourceCableId: testId('drop'), sourceTube: number }),
  );
  const pkg = testPackage(
    [
      [testObject('kvz'), {}],
      [testObject('muffe', { kind: 'Muffe', assignments }), {}],
    ],
    { cables: [testCable('drop', { kvzId: testId('kvz'), muffeAId: testId('muffe') })] },
  );
  const refuse = () => Response.json({ code: 'INTERNAL' }, { status: 500 });
  renderWithServer(<RouteTracePanel {...traced} pkg={pkg} defaultOpen />, refuse);
  const filter = page.getByRole('button', { name: 'Reserve' });
  const panel = page.getByText('Signalweg (KVz');
  await filter.click();
  await panel.click();
  await expect.element(filter).not.toBeInTheDocument();
  await panel.click();
  await expect.element(filter).toHaveAttribute('aria-pressed', 'true');
});

describe('with a package on the device', () => {
  const kvz = testObject('kvz');
  const muffe = testObject('m1', { kind: 'Muffe' });
  const cable = testCable('VK 7', { kvzId: kvz.id, muffeAId: muffe.id, tubes: [{ number: 1 }] });
  muffe.assignments = [testAssignment('a1', { sourceCableId: cable.id, sourceTube: 1 })];
  const whole = testPackage(
    [
      [kvz, {}],
      [muffe, { fieldPlan: { reserves: [] } }],
    ],
    { cables: [cable] },
  );

  it('traces the paths in the package while the server fails, without showing an error', async () => {
    const failed = vi.fn(() => Response.json({}, { status: 503 }));
    renderWithServer(<RouteTracePanel {...traced} pkg={whole} defaultOpen />, failed);
    await expect.poll(() => failed).toHaveBeenCalled();
    await expect.element(page.getByText('Offline-Paket')).toBeVisible();
    await expect.element(page.getByText('kvz → Ohne PoP')).toBeVisible();
    await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  });

  it('shows the length of a cable that was measured on the device in the server’s answer', async () => {
    const ends = [20, 140.5].map((marker, at) => ({
      id: testId(`end${at}`),
      side: 'AB'[at] ?? '',
      marker,
      version: 1,
    }));
    const pkg = testPackage([[kvz, {}]], { cables: [testCable('vk', { ends })] });
    const wire = { objectType: 'CableEnd', objectId: testId('end1'), payload: { marker: 1900 } } as const;
    const operations = [testOperation(1, { operationType: 'CABLE_MARKER', ...wire })];
    renderWithServer(<RouteTracePanel {...traced} pkg={pkg} operations={operations} defaultOpen />, () =>
      testTrace(),
    );
    await expect
      .element(page.getByRole('listitem').filter({ hasText: '48F · Weiß · 1880 m' }))
      .toHaveTextContent('MRV 14/3 · Schwarz · links');
  });

  it('shows the package’s lengths in an earlier answer of the server once the network is gone', async () => {
    const pkg = testPackage([[kvz, {}]], { cables: [testCable('vk', { calculatedLength: 1880 })] });
    const panel = <RouteTracePanel {...traced} pkg={pkg} defaultOpen />;
    const { show } = renderWithServer(panel, () => testTrace());
    await expect.element(page.getByText('120,5 m')).toBeVisible();
    show(withoutServer(panel));
    await expect.element(page.getByText('1880 m')).toBeVisible();
    await expect.element(page.getByText('Aktueller Signalweg (Server)')).toBeVisible();
  });

  it('sends no request while the server can’t be used, and shows nothing without a package', async () => {
    const answer = vi.fn();
    renderWithServer(withoutServer(<RouteTracePanel {...traced} defaultOpen />), answer);
    await expect.element(page.getByRole('group')).toHaveTextContent(/^Signalweg.*Spleißplänen$/);
    expect(answer).not.toHaveBeenCalled();
  });

  it('never claims that no path is approved if the package contains only a part of the project', async () => {
    const trace = (pkg: StoredPackage) =>
      withoutServer(<RouteTracePanel {...traced} pkg={pkg} defaultOpen />);
    const preparation = { complete: false, loadedObjects: 1, totalObjects: 2 };
    const lonely = { ...whole, objects: [kvz] };
    const { show } = renderWithServer(trace({ ...lonely, preparation }), vi.fn());
    await expect.element(page.getByText('auf diesem Gerät nichts gespeichert')).toBeVisible();
    await expect.element(page.getByText('Wege: 0')).not.toBeInTheDocument();
    show(trace(lonely));
    await expect.element(page.getByText('noch keine freigegebenen Signalwege')).toBeVisible();
  });

  it('doesn’t ask for a check of the project if a path only ends because the device lacks the next object', async () => {
    renderWithServer(
      withoutServer(
        <RouteTracePanel
          {...traced}
          kind="Muffe"
          objectId={muffe.id}
          pkg={{ ...whole, objects: [muffe] }}
          defaultOpen
        />,
      ),
      vi.fn(),
    );
    await expect.element(page.getByText('Teilweise auf diesem Gerät')).toBeVisible();
    const [first] = page.getByRole('listitem').elements();
    expect(first).toHaveTextContent(/^KVz.*Nicht auf diesem Gerät/);
    await expect.element(page.getByText('Projektprüfung erforderlich')).not.toBeInTheDocument();
  });

  it('doesn’t ask for a check of tubes if the device lacks the closures where they are spliced', async () => {
    const layout = (pkg: StoredPackage) =>
      withoutServer(<BundleLayoutPanel projectId={PROJECT_ID} kvzId={kvz.id} pkg={pkg} />);
    const preparation = { complete: false, loadedObjects: 1, totalObjects: 2 };
    const { show } = renderWithServer(layout({ ...whole, objects: [kvz], preparation }), vi.fn());
    await expect.element(page.getByText('Teilweises Offline-Paket geladen')).toBeVisible();
    await expect.element(page.getByText('Projektprüfung')).not.toBeInTheDocument();
    show(layout(whole));
    await expect.element(page.getByText('Arbeits-Bd (1)Bd 1')).toBeVisible();
  });
});

function withoutServer(panel: ReactNode) {
  const device = { localOnly: true, ready: true, packages: [], operations: [] };
  return <OfflineDataContext value={device}>{panel}</OfflineDataContext>;
}
