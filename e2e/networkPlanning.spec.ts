import type { Page } from '@playwright/test';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { found } from '../server/Refusal.ts';
import { findActivePlan } from '../server/records/findPlan.ts';
import { expect, goOffline, signIn, test } from './fixtures.ts';
import { approvePlan, pairTubes, reserveRest } from './planByClicks.ts';

test.use({ serviceWorkers: 'allow' });

test('the office plans the network and splices of an empty project, and a crew completes splices offline', {
  tag: '@network-planning',
}, async ({ page, browser, baseURL, server }) => {
  test.setTimeout(240_000);
  const project = findDemoRecord(server.store.records.projects, 'name', 'Erlengrund');
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const link = (name: string | RegExp) => page.getByRole('link', { name, exact: true });
  const step = (name: string) => page.getByRole('navigation', { name: 'Netzplanung' }).getByText(name);

  await signIn(page, 'office');
  await page.goto(`/projects/${project.id}`);
  await page.getByRole('link', { name: 'Einstellungen / Planung' }).click();
  await link('Netzplanung').click();

  await link('PoP').click();
  await link('PoP hinzufügen').click();
  await page.getByLabel('Bezeichnung').fill('PoP Erle');
  await button('Speichern').click();
  await expect(page.getByRole('heading', { name: 'Objekt gespeichert' })).toBeVisible();
  await step('Netzobjekte').click();

  await link('Muffen').click();
  await link('Muffe hinzufügen').click();
  await createEach(page, [
    { Adresse: 'Erlenweg 1', Muffenbezeichnung: 'M1' },
    { Adresse: 'Erlenweg 9', Muffenbezeichnung: 'M2' },
  ]);
  await step('Netzobjekte').click();
  await link('KVz hinzufügen').click();
  await createEach(page, [
    { 'KVz-Nummer': 'KVz 1', Adresse: 'Erlenweg 3' },
    { 'KVz-Nummer': 'KVz 2', Adresse: 'Erlenweg 11' },
  ]);

  await step('Kabel').click();
  await layCable(page, 'PoP Erle', 'M1 · Erlenweg 1');
  await layCable(page, 'M1 · Erlenweg 1', 'KVz 1 · Erlenweg 3');
  await layCable(page, 'M1 · Erlenweg 1', 'M2 · Erlenweg 9');
  server.testControls.injectFault({ method: 'POST', path: '/cables$', what: { type: 'LOSE_ANSWER' } });
  await chooseCable(page, 'M2 · Erlenweg 9', 'KVz 2 · Erlenweg 11');
  await expect(page.getByText('Kabel gespeichert')).toBeVisible();
  expect(project.cables.size).toBe(4);

  await link(/^Fortfahren/).click();
  for (const [cabinet, tubes] of [
    ['KVz 1 · Erlenweg 3', ['Bd 1', 'Bd 2']],
    ['KVz 2 · Erlenweg 11', ['Bd 1']],
  ] as const) {
    await link('KVz').click();
    await button(cabinet).click();
    for (const tube of tubes) await page.getByRole('checkbox', { name: tube }).check();
    await button('Speichern').click();
    await expect(page.getByText('Plan gespeichert')).toBeVisible();
  }

  await link('Weiter zur Muffe').click();
  await button('M1 · Erlenweg 1').click();
  await button(/^KVz 1/).click();
  await pairTubesOf(page, /PoP Erle/, ['HK-Bd 1', 'HK-Bd 2']);
  await button('Vorhandene Kabel').click();
  // The second cabinet is connected to the next closure.
  await page.getByText('Weitere Angaben').click();
  await button('Mit anderer Muffe verbinden').click();
  await expect(button('M1 · Erlenweg 1')).toHaveCount(0);
  await button('M2 · Erlenweg 9').click();
  await pairTubesOf(page, /PoP Erle/, ['HK-Bd 3']);
  await reserveAndApprove(page);

  await link('Muffen').click();
  await button('M2 · Erlenweg 9').click();
  await button(/^KVz 2/).click();
  await pairTubesOf(page, /M1/, ['HK-Bd 1']);
  await reserveAndApprove(page);

  await link('PoP').click();
  await button('PoP Erle').click();
  await chooseOption(page, 'Physisches Kabel', /M1/);
  for (const tube of ['HK-Bd 1', 'HK-Bd 2', 'HK-Bd 3']) {
    await page.getByRole('checkbox', { name: tube }).check();
  }
  await button('Weiter — EVS auswählen').click();
  for (const evs of ['EVS 1', 'EVS 2']) await page.getByRole('checkbox', { name: evs }).check();
  await button('Zuordnung prüfen').click();
  await button('Zuordnung HK-Bd 3 ändern').click();
  await chooseOption(page, 'Freie Position', /EVS 2 · Kassette 1 \/ A/);
  await expect(page.getByRole('listitem').filter({ hasText: 'HK-Bd 3' })).toContainText(
    'EVS 2 · Kassette 1 / A',
  );
  await button('Plan speichern').click();
  await button('Plan freigeben').click();
  await expect(page.getByText('Plan freigegeben')).toBeVisible();

  const pop = findDemoRecord(project.pops, 'designation', 'PoP Erle');
  const [first, second] = ['M1', 'M2'].map((name) => findDemoRecord(project.muffen, 'designation', name));
  const splicesAt = (owner: { readonly id: string } | undefined) =>
    found(findActivePlan(project, owner?.id ?? '')).assignments;
  expect([pop, first, second].map((owner) => splicesAt(owner).length)).toEqual([3, 3, 1]);

  const atMuffe = `/projects/${project.id}/muffen/${first?.id}/splice-map`;
  const atPop = `/projects/${project.id}/pops/${pop.id}/splice-plan`;
  const popPlan = await page.context().newPage();
  await popPlan.goto(`${atPop}?onlineDetails=1`);
  await page.goto(`${atMuffe}?onlineDetails=1`);
  for (const plan of [page, popPlan]) {
    await expect(plan.getByText('Spleißfortschritt · 0 / 3')).toBeVisible();
  }

  // At a POP, a splice can only be completed once its cabinet is ready.
  for (const item of findDemoRecord(project.kvz, 'number', 'KVz 2').checklist) item.completed = true;
  const onSite = await browser.newContext({ baseURL, viewport: { width: 390, height: 844 }, hasTouch: true });
  const device = await onSite.newPage();
  await signIn(device, 'crew1');
  await goOffline(device);
  await device.goto(`/projects/${project.id}/muffen/${second?.id}/splice-map`);
  await expect(device.getByRole('button', { name: 'Spleiß markieren' })).toHaveCount(1);
  await device.goto(atMuffe);
  const open = device.getByRole('button', { name: 'Spleiß markieren' });
  await expect(open).toHaveCount(3);
  await open.first().tap();
  // The button disappears once the splice is stored.
  await expect(open).toHaveCount(2);
  await device.goto(atPop);
  await device.getByRole('button', { name: /^EVS 2 / }).tap();
  await device.getByRole('button', { name: 'HK-Bd 3' }).tap();
  await device.getByRole('button', { name: 'Ausführung lokal erfassen' }).tap();
  await device.getByRole('dialog').getByRole('button', { name: 'Ausführung lokal erfassen' }).tap();
  await expect(device.getByText('Wartet auf Synchronisation')).toBeVisible();
  await onSite.setOffline(false);
  for (const plan of [page, popPlan]) {
    await expect(plan.getByText('Spleißfortschritt · 1 / 3')).toBeVisible({ timeout: 60_000 });
  }
});

/** Fills in and saves the same form for each object. */
async function createEach(page: Page, objects: readonly Readonly<Record<string, string>>[]) {
  for (const [index, fields] of objects.entries()) {
    if (index > 0) await page.getByRole('link', { name: 'Weiteres Objekt hinzufügen' }).click();
    for (const [label, value] of Object.entries(fields)) await page.getByLabel(label).fill(value);
    await page.getByRole('button', { name: 'Speichern' }).click();
    await expect(page.getByRole('heading', { name: 'Objekt gespeichert' })).toBeVisible();
  }
}

async function chooseCable(page: Page, from: string, to: string) {
  await page.getByRole('button', { name: /^(Kabel|Weiteres Objekt) hinzufügen$/ }).click();
  await page.getByLabel('Startpunkt').selectOption(from);
  await page.getByLabel('Zielpunkt').selectOption(to);
  await page.getByRole('button', { name: 'Kabel speichern' }).click();
}

async function layCable(page: Page, from: string, to: string) {
  await chooseCable(page, from, to);
  await expect(page.getByText('Kabel gespeichert')).toBeVisible();
}

async function pairTubesOf(page: Page, trunk: RegExp, tubes: readonly string[]) {
  await chooseOption(page, 'Hauptkabel', trunk);
  await pairTubes(page, ...tubes);
}

async function reserveAndApprove(page: Page) {
  await reserveRest(page);
  await page.getByRole('button', { name: 'Plan speichern' }).click();
  await approvePlan(page);
}

/** Selects an option by a part of its name. */
async function chooseOption(page: Page, label: string, name: RegExp) {
  const select = page.getByLabel(label);
  await select.selectOption(
    (await select.locator('option', { hasText: name }).first().getAttribute('value')) ?? '',
  );
}
