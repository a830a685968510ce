import type { Locator, Page } from '@playwright/test';
import { createCable } from '../server/changes/createCable.ts';
import { createMuffe } from '../server/changes/createMuffe.ts';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { found } from '../server/Refusal.ts';
import { findActivePlan, findDraft } from '../server/records/findPlan.ts';
import type { StartedServer } from '../server/startServer.ts';
import { TestClient } from '../server/TestClient.ts';
import { choose, expect, signIn, test } from './fixtures.ts';

test('the office plans a closure and a POP on one page each, without conflicts between its own changes', {
  tag: '@network-planning',
}, async ({ page, server }) => {
  const { project, pop, muffe, trunk } = addClosure(server);
  const simple = `/projects/${project.id}/network-planning/advanced/simple`;
  await signIn(page, 'office');

  await page.goto(`${simple}/muffen/${muffe.id}`);
  await button(page, 'Planentwurf anlegen').click();
  const reserves = page.getByRole('group').filter({ hasText: 'Lokale Reserve' });
  await reserves.locator('summary').click();
  // Selected before the splices are saved, which increments the version of the plan.
  await chooseReserves(reserves, 'P2', [3, 4, 5, 6, 7, 8]);

  const pairs = page.locator('section').filter({ hasText: 'KVz hinzufügen' });
  await choose(pairs, 'KVz auswählen', 'KVz 105');
  await choose(pairs, 'Physisches Kabel', 'KVz 105');
  for (const [bd, hk] of [
    [1, 2],
    [2, 1],
  ]) {
    await pairs.getByRole('checkbox', { name: `Bd ${bd}` }).check();
    const row = pairs.getByRole('group', { name: `Bd ${bd}` });
    await choose(row, 'Hauptkabel', 'P2');
    await choose(row, 'HK-Bd zuordnen', `HK-Bd ${hk}`);
  }
  await expect(pairs.getByRole('checkbox', { name: 'Bd 3' })).toBeDisabled();
  await button(pairs, 'Zuordnung prüfen').click();

  // A colleague reserves one of the tubes. All other choices must be kept.
  const colleague = await TestClient.signedIn(server.address, 'office2');
  const { id, version } = found(findDraft(project, muffe.id));
  const plan = `/projects/${project.id}/splice-plans/${id}`;
  const included = await colleague.send('PUT', `${plan}/cables/${trunk.id}`, { version, role: 'INCOMING' });
  const reserve = { version: included.body.version, tubeIds: trunk.tubeIds.slice(7), note: null };
  expect((await colleague.send('POST', `${plan}/reserves`, reserve)).status).toBe(200);
  await button(pairs, 'Entwurf speichern').click();
  await expect(pairs.getByRole('alert')).toContainText('inzwischen geändert');
  await button(pairs, 'Zuordnung prüfen').click();
  await button(pairs, 'Entwurf speichern').click();
  await expect(page.getByText('2 gespeicherte Zuordnungen')).toBeVisible();

  await saveReserves(reserves);
  await chooseReserves(reserves, 'KVz 105', [3, 4]);
  await saveReserves(reserves);
  await approve(page);
  expect(findActivePlan(project, muffe.id)).toMatchObject({
    assignments: { length: 2 },
    reserves: { length: 8 },
  });

  await page.goto(`${simple}/popEvs/${pop.id}`);
  await button(page, 'Planentwurf anlegen').click();
  const evs = page.locator('section').filter({ hasText: 'EVS automatisch verteilen' });
  await choose(evs, 'Physisches Kabel', 'KVz 104');
  for (const number of [2, 1]) await evs.getByRole('checkbox', { name: `Bd ${number}` }).check();
  const byHand = evs.getByRole('group').filter({ hasText: 'Bd 2' });
  await byHand.locator('summary').click();
  await byHand.getByLabel('EVS-Nummer').fill('5');
  const asked = page.waitForRequest('**/auto-assign/preview');
  await button(evs, 'EVS automatisch verteilen').click();
  const [first, second] = findDemoRecord(project.cables, 'cableDesignation', 'C6').tubeIds;
  expect((await asked).postDataJSON().choices).toMatchObject(
    [second, first].map((sourceTubeId) => ({ sourceTubeId })),
  );
  await expect(evs.getByText('HK-Bd 1 → EVS 2 · Kassette 1 · A')).toBeVisible();

  // Another section of the page saves first, so the preview for the older plan must be requested again.
  await reserves.locator('summary').click();
  await chooseReserves(reserves, 'KVz 104', [3, 4, 5, 6, 7, 8]);
  await saveReserves(reserves);
  await button(evs, 'EVS automatisch verteilen').click();
  await expect(
    evs.getByText('HK-Bd 2 → EVS 5 · Kassette 1 · A · 1–12 · Neuer EVS beim Speichern'),
  ).toBeVisible();
  await button(evs, 'Entwurf speichern').click();
  await expect(page.getByText('2 gespeicherte Zuordnungen')).toBeVisible();
  await chooseReserves(reserves, 'M3', [1, 2, 3, 4, 5, 6, 7, 8]);
  await saveReserves(reserves);
  await approve(page);
  expect(findActivePlan(project, pop.id)).toMatchObject({
    assignments: { length: 2 },
    reserves: { length: 14 },
  });
});

/** Adds a closure without a plan, with a cable from P2 and one to a cabinet that uses two tubes. */
function addClosure({ store }: StartedServer) {
  const project = findDemoRecord(store.records.projects, 'name', 'Birkenpark');
  const change = store.changeBy(findDemoRecord(store.records.users, 'login', 'office'));
  const pop = findDemoRecord(project.pops, 'designation', 'P2');
  const muffe = createMuffe(project, change, findDemoRecord(project.schachts, 'number', 'S-12').id, 'M3');
  const at = { kind: 'Muffe', id: muffe.id } as const;
  const trunk = createCable(project, change, {
    a: { kind: 'Pop', id: pop.id },
    b: at,
    lineIdentifier: 'trunk',
    construction: { rezizCount: 96, fibersPerTube: 12 },
  });
  const toKvz = createCable(project, change, {
    a: at,
    b: { kind: 'Kvz', id: findDemoRecord(project.kvz, 'number', 'KVz 105').id },
    lineIdentifier: 'feeder',
    construction: { rezizCount: 48, fibersPerTube: 12 },
  });
  toKvz.kvzPlan = { version: 0, activeGroups: [1, 2] };
  return { project, pop, muffe, trunk };
}

const button = (place: Page | Locator, name: string) => place.getByRole('button', { name, exact: true });

async function chooseReserves(reserves: Locator, cable: string, numbers: readonly number[]) {
  await choose(reserves, 'Physisches Kabel', cable);
  for (const number of numbers) {
    await reserves.getByRole('checkbox', { name: `Bd ${number}` }).check();
  }
  await reserves.getByLabel('Ausgewählte Gruppen ausdrücklich').check();
}

async function saveReserves(reserves: Locator) {
  await button(reserves, 'Entwurf speichern').click();
  await expect(reserves.getByRole('checkbox', { name: 'Bd' })).toHaveCount(0);
}

async function approve(page: Page) {
  await page.getByLabel('Alle enthaltenen Kabel und ihre Tuben').check();
  await button(page, 'Plan prüfen').click();
  await expect(page.getByText('Plan vollständig und gültig.')).toBeVisible();
  await button(page, 'Plan freigeben').click();
  await expect(page.getByText('Freigegeben · Revision 1')).toBeVisible();
}
