import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { showWithServer } from '../../core/ui/showWithServer.tsx';
import { PROJECT_ID, testId } from '../../offline/testing/workFixtures.ts';
import { BundleLayoutPanel } from './BundleLayoutPanel.tsx';
import { RouteTracePanel } from './RouteTracePanel.tsx';
import { testRoute, testTrace } from './traceFixture.ts';

const traced = { projectId: PROJECT_ID, kind: 'Kvz', objectId: testId('kvz') } as const;

it('shows a cabinet’s signal paths and its tubes out of one answer', async () => {
  const answer = vi.fn(() => testTrace());
  showWithServer(
    <>
      <BundleLayoutPanel projectId={PROJECT_ID} kvzId={traced.objectId} />
      <RouteTracePanel {...traced} defaultOpen />
    </>,
    answer,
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

it('asks for nothing while it is closed, and says once that it failed', async () => {
  const answer = vi.fn(() => Response.json({ code: 'INTERNAL' }, { status: 500 }));
  showWithServer(<RouteTracePanel {...traced} assignmentId="a" />, answer);
  await page.getByText('Signalweg (KVz').click();
  await expect
    .element(page.getByRole('alert'))
    .toHaveTextContent('Der Signalweg konnte nicht geladen werden.');
  expect(answer).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(/\?assignmentId=a$/));
});

it('keeps the blocked and the doubtful paths under one filter', async () => {
  const statuses = ['COMPLETE', 'BLOCKED', 'CONFLICT', 'RESERVE', 'INCOMPLETE'];
  const routes = statuses.map((status) => testRoute(status, { status }));
  showWithServer(<RouteTracePanel {...traced} defaultOpen />, () => testTrace({ routes }));
  await expect.element(page.getByText('Blockiert: 2')).toBeVisible();
  await page.getByRole('button', { name: 'Blockiert' }).click();
  await expect.element(page.getByText('Ohne KVz → Ohne PoP')).toHaveLength(2);
});
