import type { Locator, Page } from '@playwright/test';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { found } from '../server/Refusal.ts';
import { findActivePlan, findDraft } from '../server/records/findPlan.ts';
import { TestClient } from '../server/TestClient.ts';
import { expect, signIn, test } from './road.ts';

const lacks = {
  splices: 'Mindestens eine Spleißaufgabe erforderlich.',
  tubes: 'Jede ungenutzte Tube aller Kabel muss ausdrücklich als Reserve markiert werden.',
  proposals: 'Offene EVS-Quellvorschläge müssen zuerst geklärt werden.',
  confirmation: 'Die vollständige Verteilung muss bestätigt werden.',
};

test('the office completes the first draft of a closure, and its crew gets the approved plan', {
  tag: '@objects',
}, async ({ page, browser, baseURL, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Birkenpark');
  const muffe = findDemoRecord(project.muffen, 'designation', 'M2');
  const draft = found(findDraft(project, muffe.id));
  const spliceMap = `/projects/${project.id}/muffen/${muffe.id}/splice-map`;
  await signIn(page, 'office');
  await page.goto(spliceMap);
  await page.getByRole('link', { name: 'Planrevision (online)' }).click();

  const report = page.getByRole('status').filter({ hasText: 'nicht verteilt' });
  const expectLacking = async (...texts: readonly string[]) => {
    await button(page, 'Plan prüfen').click();
    await expect(report.getByRole('listitem')).toHaveText([...texts]);
  };
  await expectLacking(lacks.splices, lacks.tubes, lacks.proposals, lacks.confirmation);

  const cables = fold(page, 'Kabel und Rollen im Plan');
  const cable = (name: string) =>
    cables.getByRole('listitem').filter({ has: button(page, `Löschen: ${name}`) });
  await choose(cables, 'Physisches Kabel', 'C7');
  await choose(cables, 'Rolle', 'Abgehend');
  await button(cables, 'Kabel in Plan aufnehmen').click();
  await expect(cable('C7')).toContainText('12 offen');

  await page.getByLabel('Prüfkommentar / Begründung').fill('Mit dem Spleißplan verglichen');
  const pair = (name: string) => page.getByRole('article').filter({ hasText: name });
  const [good, bad] = [pair('C4 · 1 → C5 · 1'), pair('C4 · 2 → C7 · 1')];
  await button(good, 'Paar im Planentwurf bestätigen').click();
  await expect(good).toContainText('Übernommen');
  await expect(button(bad, 'Paar im Planentwurf bestätigen')).toBeDisabled();
  await button(bad, 'Ablehnen').click();
  await expect(bad).toContainText('Verworfen');
  await expectLacking(lacks.tubes, lacks.confirmation);

  const byHand = fold(page, 'Tuben zuordnen');
  const [from, to] = ['Ankommend', 'Abgehend'].map((name) => byHand.getByRole('group', { name }));
  await choose(found(from), 'Physisches Kabel', 'C4');
  await choose(found(from), 'Tube', '2 · 12F');
  await choose(found(to), 'Physisches Kabel', 'C5');
  await choose(found(to), 'Tube', '2 · 12F');
  await button(byHand, 'Tuben zuordnen').click();
  await expect(cable('C5')).toContainText('2 zugeordnet');

  const ranges = fold(page, 'Gruppenbereiche zuordnen');
  await ranges.locator('summary').click();
  await choose(ranges.getByRole('group', { name: 'Ankommend' }), 'Physisches Kabel', 'C4');
  await choose(ranges.getByRole('group', { name: 'Abgehend' }), 'Physisches Kabel', 'C5');
  await ranges.getByLabel('HK-Bd des Eingangskabels').fill('3-4');
  await ranges.getByLabel('Bd des Ausgangskabels').fill('3, 4');
  await button(ranges, 'Zuordnung prüfen').click();
  await expect(ranges).toContainText('HK-Bd 4 → Bd 4 · 12F');
  await button(ranges, 'Bestätigte Zuordnung als Entwurf speichern').click();
  await expect(cable('C5')).toContainText('4 zugeordnet · 0 Reserve · 0 offen');

  for (const [name, range] of [
    ['C4', '5-8'],
    ['C7', '1-12'],
  ] as const) {
    const tubes = fold(cable(name), 'Tuben und Reserve');
    await tubes.locator('summary').first().click();
    await tubes.getByText('Lokalen Reservebereich festlegen').click();
    await tubes.getByLabel('Gruppenbereich').fill(range);
    await button(tubes, 'Zuordnung prüfen').click();
    await button(tubes, 'Ausgewählte Gruppen lokal reservieren').click();
    await expect(cable(name)).toContainText('0 offen');
  }
  await expectLacking(lacks.confirmation);
  const distributed = page.getByLabel('Alle enthaltenen Kabel und ihre Tuben');
  await distributed.check();
  await button(page.locator('form', { has: distributed }), 'Speichern').click();
  await expectLacking();

  // What was checked is no longer what would be approved.
  const colleague = await TestClient.signedIn(server.address, 'office');
  const note = { version: draft.version, note: 'Nord' };
  const path = `/projects/${project.id}/splice-plans/${draft.id}`;
  expect((await colleague.send('PATCH', path, note)).status).toBe(200);
  await button(page, 'Plan freigeben').click();
  await expect(page.getByRole('alert')).toContainText('inzwischen geändert');
  expect(findActivePlan(project, muffe.id)).toBeUndefined();
  await expectLacking();
  await button(page, 'Plan freigeben').click();
  await expect(page.getByText('Freigegeben · Revision 1')).toBeVisible();

  const crew = await (await browser.newContext({ baseURL })).newPage();
  await signIn(crew, 'crew1');
  await crew.goto(spliceMap);
  await expect(crew.getByText('Gespleißt 0 / 4')).toBeVisible();
});

function button(place: Page | Locator, name: string) {
  return place.getByRole('button', { name, exact: true });
}

/** A part of the page that folds, by its heading. */
function fold(place: Page | Locator, heading: string) {
  return place.locator(`details:has(> summary:text-is("${heading}"))`);
}

/** The option that has this word in it. */
async function choose(place: Locator, label: string, word: string) {
  const select = place.getByRole('combobox', { name: label, exact: true });
  const option = select.getByRole('option').filter({ hasText: word });
  await select.selectOption(await option.getAttribute('value'));
}
