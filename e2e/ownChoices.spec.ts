import type { Page } from '@playwright/test';
import { removeCable } from '../server/changes/removeCable.ts';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { found } from '../server/Refusal.ts';
import { choose, expect, signIn, test } from './fixtures.ts';
import { layNetwork } from './layNetwork.ts';
import { approvePlan, pairTubes, reserveRest } from './planByClicks.ts';

test.use({ viewport: { width: 1440, height: 900 } });

test('after the user’s own approval, the plan is shown as approved although a choice is left in a form', {
  tag: '@splice-plans',
}, async ({ page, server }) => {
  const { project, muffe } = layNetwork(server, [{ name: 'KVz 1', activeGroups: [1] }]);
  await signIn(page, 'office');
  await page.goto(`/projects/${project.id}/splice-planning/muffen/${muffe.id}`);
  await button(page, /^KVz 1 /).click();
  await choose(page, 'Hauptkabel', 'PoP Erle');
  await pairTubes(page, 'HK-Bd 1');
  await reserveRest(page);
  await button(page, 'Plan speichern').click();
  await expect(button(page, 'Plan freigeben')).toBeVisible();

  await page.getByRole('link', { name: 'Erweiterter Editor / Revision' }).click();
  const distributed = page.getByLabel('Alle enthaltenen Kabel und ihre Tuben');
  await distributed.check();
  await page.locator('form', { has: distributed }).getByRole('button', { name: 'Speichern' }).click();
  await expect(page.getByText('Änderungen gespeichert.')).toBeVisible();
  const byHand = page.getByRole('group').filter({ hasText: 'Tuben zuordnen' }).last();
  await choose(byHand.getByRole('group', { name: 'Ankommend' }), 'Physisches Kabel', 'PoP Erle');
  await button(page, 'Plan prüfen').click();
  await button(page, 'Plan freigeben').click();
  await expect(page.getByText('Freigegeben · Revision 1')).toBeVisible();
  await expect(button(page, 'Plan prüfen')).toHaveCount(0);
});

test('after the user’s own approval, no tubes count as unsaved that the plan contains', {
  tag: '@network-planning',
}, async ({ page, server }) => {
  const cabinets = ['KVz 1', 'KVz 2'].map((name) => ({ name, activeGroups: [1] }));
  const { project, muffe } = layNetwork(server, cabinets);
  await signIn(page, 'office');
  await page.goto(`/projects/${project.id}/splice-planning/muffen/${muffe.id}`);
  // Selected for the wrong cabinet, then spliced to the other one.
  for (const cabinet of [/^KVz 1 /, /^KVz 2 /]) {
    await button(page, cabinet).click();
    await choose(page, 'Hauptkabel', 'PoP Erle');
    await page.getByRole('checkbox', { name: 'HK-Bd 1' }).check();
  }
  await pairTubes(page);
  await reserveRest(page);
  await button(page, 'Plan speichern').click();
  await approvePlan(page);
  await expect(page.getByText('Ungespeicherte Änderungen')).toHaveCount(0);
});

test('tubes selected after laying a second cable are saved for that cable', {
  tag: '@network-planning',
}, async ({ page, server }) => {
  const { project, kvz } = layNetwork(server, [{ name: 'KVz 1', activeGroups: [1] }]);
  const cabinet = found(kvz[0]);
  const first = found([...project.cables.values()].find(({ ends }) => ends[1].point.id === cabinet.id));
  await signIn(page, 'office');
  await page.goto(`/projects/${project.id}/splice-planning/kvz/${cabinet.id}`);
  await page.getByRole('checkbox', { name: 'Bd 3' }).check();
  await page.getByRole('button', { name: 'Kabel hinzufügen' }).click();
  await page.getByLabel('Zielpunkt').selectOption('PoP Erle · Erlenweg 0');
  await page.getByRole('button', { name: 'Kabel speichern' }).click();
  await expect(page.getByLabel('Zielpunkt')).toHaveCount(0);
  const shown = page.getByLabel('Physisches Kabel').locator('option:checked');
  await expect(shown).toContainText('PoP Erle');
  await page.getByRole('checkbox', { name: 'Bd 5' }).check();
  await page.getByRole('button', { name: 'Speichern' }).click();
  const second = found([...project.cables.values()].at(-1));
  await expect.poll(() => [first, second].map(({ kvzPlan }) => kvzPlan?.activeGroups)).toEqual([[1], [5]]);
});

test('a new cable at a POP isn’t reported as missing before the list of cables has been refetched', {
  tag: '@network-planning',
}, async ({ page, server }) => {
  const { project, pop } = layNetwork(server, []);
  await signIn(page, 'office');
  await page.goto(`/projects/${project.id}/splice-planning/popEvs/${pop.id}`);
  await button(page, 'Kabel hinzufügen').click();
  await page.getByLabel('Zielpunkt').selectOption('S1 · M1 · Muffenweg 1');
  await button(page, 'Weitere physische Leitung hinzufügen').click();
  await page.route('**/planning-workspace/POP/*', (route) => route.fulfill({ status: 503 }));
  await button(page, 'Kabel speichern').click();
  await expect(button(page, 'Erneut versuchen')).toBeVisible();
  await expect(page.getByText('Kabel nicht mehr verfügbar')).toHaveCount(0);
  await page.unrouteAll();
  await button(page, 'Erneut versuchen').click();
  await expect(page.getByRole('checkbox', { name: 'HK-Bd 1' })).toBeVisible();
});

test('a cabinet’s other cable can be planned if a colleague has removed the new one before it was in the list', {
  tag: '@network-planning',
}, async ({ page, server }) => {
  const { project, kvz } = layNetwork(server, [{ name: 'KVz 1', activeGroups: [1] }]);
  await signIn(page, 'office');
  await page.goto(`/projects/${project.id}/splice-planning/kvz/${found(kvz[0]).id}`);
  await button(page, 'Kabel hinzufügen').click();
  await page.getByLabel('Zielpunkt').selectOption('PoP Erle · Erlenweg 0');
  await expect(button(page, 'Kabel speichern')).toBeEnabled();
  await page.route('**/cables?*', (route) => route.fulfill({ status: 503 }));
  await button(page, 'Kabel speichern').click();
  await expect(page.getByLabel('Zielpunkt')).toHaveCount(0);
  const laid = found([...project.cables.values()].at(-1));
  const change = server.store.changeBy(findDemoRecord(server.store.records.users, 'login', 'office'));
  removeCable(project, laid, change, laid.version);
  await page.unrouteAll();
  await button(page, 'Erneut versuchen').click();
  await choose(page, 'Physisches Kabel', 'M1');
  await expect(page.getByRole('checkbox', { name: 'Bd 1' })).toBeChecked();
});

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });
