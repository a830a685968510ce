import { Route, Routes } from 'react-router';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { projectId } from '../../editing/editingFixtures.ts';
import { kvzFixture as kvz } from '../../objects/kvz/kvzFixture.ts';
import { makePlanningCable } from '../splices/planningFixtures.ts';
import { KvzCablesScreen } from './KvzCablesScreen.tsx';

const popId = 'bbbbbbbb-0000-4000-8000-000000000002';
const muffeId = 'bbbbbbbb-0000-4000-8000-000000000003';

test('links each cable to the plan at its far end, and only a cable from a closure to the assignment of reserves', async () => {
  const cables = [
    makePlanningCable(1, { kvzId: kvz.id, popId, muffeAId: muffeId }),
    makePlanningCable(2, { kvzId: kvz.id, muffeBId: muffeId }),
    makePlanningCable(3, { kvzId: kvz.id, rezizCount: null }),
  ];
  renderWithServer(
    <Routes>
      <Route path="/projects/:id/kvz/:ownerId" element={<KvzCablesScreen />} />
    </Routes>,
    (to) => {
      if (to.includes('/distribution/')) return emptyDistribution;
      return to.includes('/cables?') ? { items: cables, total: cables.length } : kvz;
    },
    `/projects/${projectId}/kvz/${kvz.id}`,
  );
  const plans = page.getByRole('link', { name: 'Lokalen Plan bearbeiten' });
  await expect.element(plans.first()).toBeVisible();
  const planning = `/projects/${projectId}/network-planning`;
  expect(plans.elements().map((link) => link.getAttribute('href'))).toEqual([
    `${planning}/popEvs/${popId}/plan?cable=${cables[0]?.id}`,
    `${planning}/muffen/${muffeId}/plan?cable=${cables[1]?.id}`,
  ]);
  const reserves = page.getByRole('link', { name: 'HK-Bd aus Reserve zuweisen' });
  await expect
    .element(reserves)
    .toHaveAttribute('href', `/projects/${projectId}/kvz/${kvz.id}/allocate/${muffeId}/${cables[1]?.id}`);

  await userEvent.click(page.getByText('Verteilung am aktuellen Netzpunkt').first());
  const warnings = ['Planung unvollständig', 'noch nicht bestätigt', 'noch nicht bekannt'];
  for (const warning of warnings) await expect.element(page.getByText(warning).first()).toBeVisible();
  expect(page.getByRole('definition').elements()).toHaveLength(4);
});

const emptyDistribution = {
  cable: { label: 'C1' },
  plan: null,
  connected: false,
  topologyConfirmed: false,
  groups: [],
};
