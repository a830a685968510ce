import { Route, Routes, useLocation } from 'react-router';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { projectId } from '../../editing/editingFixtures.ts';
import { NetworkPlanningScreen } from './NetworkPlanningScreen.tsx';

const planning = `/projects/${projectId}/network-planning`;
const muffe = {
  id: 'bbbbbbbb-0000-4000-8000-000000000001',
  designation: 'M1',
  schacht: { number: 'INTERNAL-bbbbbbbb-0000-4000-8000-000000000002', address: 'Ring 1' },
};

function open(address: string, answer: (to: string) => unknown = () => ({ items: [], total: 0 })) {
  renderWithServer(
    <Routes>
      <Route path="/projects/:id/network-planning/:step?" element={<NetworkPlanningScreen />} />
      <Route path="*" element={<Elsewhere />} />
    </Routes>,
    answer,
    planning + address,
  );
}

function Elsewhere() {
  return <p>{useLocation().pathname.replace(`/projects/${projectId}`, '')}</p>;
}

test.each([
  ['', 'KVz'],
  ['/muffen', 'Muffen'],
  ['/objects?type=popEvs', 'PoP'],
  ['/unheard-of', 'KVz'],
])('the path "%s" opens the tab %s', async (address, kind) => {
  open(address);
  const tab = page.getByRole('link', { name: kind, exact: true });
  await expect.element(tab).toHaveAttribute('aria-current', 'page');
});

test('redirects old paths to the screens that have replaced them', async () => {
  open('/splice');
  await expect.element(page.getByText('/splice-planning/kvz')).toBeVisible();
  open('/validate');
  await expect.element(page.getByRole('heading', { name: 'Erweiterte Werkzeuge' })).toBeVisible();
});

test('shows no part of an incomplete list, and offers to retry', async () => {
  let total = 2;
  open('/muffen', (to) => ({ items: to.endsWith('page=1') ? [muffe] : [], total }));
  const retry = page.getByRole('button', { name: 'Erneut versuchen' });
  await expect.element(retry).toBeVisible();
  expect(page.getByText('M1').query()).toBeNull();
  total = 1;
  await userEvent.click(retry);
  await expect.element(page.getByText('M1 · Ring 1')).toBeVisible();
});
