import type { Page } from '@playwright/test';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { found } from '../server/Refusal.ts';
import { findDraft } from '../server/records/findPlan.ts';
import { choose, expect, signIn, test } from './fixtures.ts';

test('the advanced planning tools open the plans of single closures and the reserves for a cabinet', {
  tag: '@network-planning',
}, async ({ page, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Birkenpark');
  const draft = found(findDraft(project, findDemoRecord(project.muffen, 'designation', 'M2').id));
  const planning = `/projects/${project.id}/network-planning`;
  await signIn(page, 'office');

  await page.goto(planning);
  await page.getByText('Weitere Angaben').click();
  await page.getByRole('link', { name: 'Erweiterte Werkzeuge' }).click();
  await openTool(page, 'Muffe', 'M1');
  await expect(page.getByText('S-12 · M1 · Parkstraße 12')).toBeVisible();
  const distribution = page.getByRole('group').filter({ hasText: 'Verteilung am aktuellen Netzpunkt' });
  await distribution.locator('summary').click();
  await choose(page, 'Physisches Kabel', 'C2');
  await expect(distribution.getByText(/^Bd 6 · 12F · Spleißzuordnung/)).toBeVisible();
  await expect(distribution.getByText(/^Bd 7 · 12F · Reserve/)).toBeVisible();

  await page.goto(`${planning}/advanced`);
  await openTool(page, 'Muffe', 'M2');
  const byHand = page.getByRole('group').filter({ hasText: 'Tuben zuordnen' }).last();
  for (const [place, cable] of [
    ['Ankommend', 'C4'],
    ['Abgehend', 'C5'],
  ] as const) {
    const end = byHand.getByRole('group', { name: place });
    await choose(end, 'Physisches Kabel', cable);
    await choose(end, 'Tube', '1 · 12F');
  }
  await byHand.getByRole('button', { name: 'Tuben zuordnen' }).click();
  await expect(page.getByRole('checkbox', { name: /^KVz-Vorbereitung/ })).toBeChecked();
  expect(draft.assignments).toMatchObject([{ requiresKvzReady: true }]);

  await page.goto(`${planning}/advanced`);
  await openTool(page, 'KVz', 'KVz 102');
  await page.getByRole('link', { name: 'HK-Bd aus Reserve zuweisen' }).click();
  await expect(page.getByLabel('C1 HK-Bd 15')).toBeVisible();
  await page.getByRole('link', { name: 'Kabel', exact: true }).click();
  await expect(page.getByRole('heading', { name: 'KVz 102' })).toBeVisible();
  await expect(page.getByText('S-12 · M1 · Parkstraße 12')).toBeVisible();
});

test('every planning address redirects an employee to the project', {
  tag: '@network-planning',
}, async ({ page, server }) => {
  const { id } = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const project = `/projects/${id}`;
  await signIn(page, 'crew1');
  await page.goto(`${project}/network-planning`);
  await expect(page).toHaveURL(project);
  for (const address of addresses.trim().split('\n')) {
    // Navigates within the page, as Back does: loading the page for each address would take far longer.
    await page.evaluate((path) => {
      history.pushState(null, '', path);
      dispatchEvent(new PopStateEvent('popstate'));
    }, project + address);
    await expect(page, address).toHaveURL(project);
  }
  await expect(page.getByRole('heading', { name: 'Auenviertel' })).toBeVisible();
});

const addresses = `
/network-planning/cables
/network-planning/advanced
/network-planning/schachts/new
/network-planning/kvz/new
/network-planning/popEvs/new
/network-planning/muffen/new
/network-planning/cables/new
/network-planning/created/kvz/1
/network-planning/kvz/1/cables
/network-planning/muffen/1/plan
/network-planning/popEvs/1/plan
/network-planning/advanced/kvz/1/cables
/network-planning/advanced/simple/muffen
/network-planning/advanced/simple/muffen/1
/splice-planning
/splice-planning/muffen
/splice-planning/muffen/1
/kvz/1/allocate/1/1
`;

async function openTool(page: Page, kind: string, name: string) {
  await page.getByLabel('Bauwerkstyp').selectOption(kind);
  await choose(page, 'Physischer Eigentümer', name);
  await page.getByRole('link', { name: 'Werkzeug öffnen' }).click();
}
