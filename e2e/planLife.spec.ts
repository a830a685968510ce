import type { Locator, Page } from '@playwright/test';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { found } from '../server/Refusal.ts';
import { findActivePlan, findDraft } from '../server/records/findPlan.ts';
import { TestClient } from '../server/TestClient.ts';
import { choose, expect, signIn, test } from './fixtures.ts';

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
  await choose(cables, 'Physisches Kabel', 'C7');
  await choose(cables, 'Rolle', 'Abgehend');
  await button(cables, 'Kabel in Plan aufnehmen').click();
  await expect(plannedCable(page, 'C7')).toContainText('12 offen');

  await page.getByLabel('Prüfkommentar / Begründung').fill('Mit dem Spleißplan verglichen');
  const pair = (name: string) => page.getByRole('article').filter({ hasText: name });
  const [good, bad] = [pair('C4 · HK-Bd 1 → C5 · Bd 1'), pair('C4 · HK-Bd 2 → C7 · Bd 1')];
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
  await expect(plannedCable(page, 'C5')).toContainText('2 zugeordnet');

  const ranges = fold(page, 'Gruppenbereiche zuordnen');
  await ranges.locator('summary').click();
  await choose(ranges.getByRole('group', { name: 'Ankommend' }), 'Physisches Kabel', 'C4');
  await choose(ranges.getByRole('group', { name: 'Abgehend' }), 'Physisches Kabel', 'C5');
  await ranges.getByLabel('HK-Bd des Eingangskabels').fill('3-4');
  await ranges.getByLabel('Bd des Ausgangskabels').fill('3, 4');
  await button(ranges, 'Zuordnung prüfen').click();
  await expect(ranges).toContainText('HK-Bd 4 → Bd 4 · 12F');
  await button(ranges, 'Bestätigte Zuordnung als Entwurf speichern').click();
  await expect(plannedCable(page, 'C5')).toContainText('4 zugeordnet · 0 Reserve · 0 offen');

  await reserve(page, 'C4', 'Tuben und Reserve', '5-8');
  await reserve(page, 'C7', 'Tuben und Reserve', '1-12');
  await expectLacking(lacks.confirmation);
  await confirmDistribution(page);
  await expectLacking();

  // The plan has changed since the check, so the approval must fail.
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
  await expect(page.getByRole('heading', { name: 'Spleißfortschritt' })).toBeFocused();

  const crew = await (await browser.newContext({ baseURL })).newPage();
  await signIn(crew, 'crew1');
  await crew.goto(spliceMap);
  await expect(crew.getByText('Gespleißt 0 / 4')).toBeVisible();
});

test('the office replaces the plan of a POP and keeps its finished splices', {
  tag: '@objects',
}, async ({ page, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Birkenpark');
  const pop = findDemoRecord(project.pops, 'designation', 'P1');
  await signIn(page, 'office');
  await page.goto(`/projects/${project.id}/pops/${pop.id}/splice-plan`);
  await page.getByRole('combobox', { name: 'Revision' }).selectOption('2 · Entwurf');

  const proposal = page.getByRole('article').filter({ hasText: 'C1 · HK-Bd 8' }).first();
  await button(proposal, 'Bearbeiten').click();
  await page.getByLabel('Als echtes, konfliktfreies Spleißpaar übernehmen').check();
  await confirmCorrection(page);
  await expect(proposal).toContainText('Übernommen');

  const unclear = page.getByRole('article').filter({ hasText: 'C1 · HK-Bd 7' });
  await button(unclear, 'Details anzeigen: C1 · HK-Bd 7').click();
  await button(unclear, 'Bearbeiten').click();
  const dialog = page.getByRole('dialog');
  for (const [field, value] of [
    ['EVS', 'EVS 4 · P1'],
    ['Kassette', '1'],
    ['Position', 'B'],
  ] as const) {
    await dialog.getByRole('combobox', { name: field }).selectOption(value);
  }
  await confirmCorrection(page);
  await expect(unclear).toContainText('EVS 4 · Kassette 1 · Position B');

  const ranges = fold(page, 'HK-Bd auf EVS verteilen');
  await ranges.locator('summary').click();
  await choose(ranges, 'Physisches Kabel', 'C1');
  await ranges.getByLabel('HK-Bd des Eingangskabels').fill('9-10');
  await ranges.getByLabel('EVS-Nummer im Projekt').fill('4');
  await button(ranges, 'Zuordnung prüfen').click();
  await ranges.getByLabel('Prüfkommentar / Begründung').fill('Vor Ort nachgesehen');
  await ranges.getByLabel('Tatsächliche EVS-Belegung geprüft und bestätigt').check();
  await button(ranges, 'Tatsächliche EVS-Belegung geprüft und bestätigt').click();
  await expect(ranges.getByLabel('Prüfkommentar / Begründung')).toHaveCount(0);
  await button(ranges, 'Zuordnung prüfen').click();
  // Both positions of the first cassette are occupied by now.
  await expect(ranges).toContainText('HK-Bd 9 → EVS 4 · Kassette 2 · A · 1–12');
  await button(ranges, 'Bestätigte Zuordnung als Entwurf speichern').click();
  await reserve(page, 'C1', 'Reserve an diesem PoP-Ende', '11-36');
  await confirmDistribution(page);

  await button(page, 'Plan prüfen').click();
  await page.getByLabel('Den bisherigen aktiven Plan durch diese Revision ersetzen.').check();
  await page.getByLabel('Ausführung unveränderter Spleißungen übernehmen · 2').check();
  await page.getByLabel('Grund der Korrektur').fill('Gleiche Positionen');
  await page.getByLabel('Ich habe die erledigten Arbeiten geprüft').check();
  await button(page, 'Plan freigeben').click();
  await expect(page.getByText('Freigegeben · Revision 2')).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Spleißfortschritt · 2 / 10' })).toBeVisible();
});

/** Previews the correction entered in the edit dialog, then confirms it. */
async function confirmCorrection(page: Page) {
  await page.getByLabel('Grund der Korrektur').fill('Im Plan nachgesehen');
  await button(page, 'Änderungen prüfen').click();
  await button(page, 'Änderungen bestätigen').click();
  await expect(page.getByRole('dialog')).toHaveCount(0);
}

function plannedCable(page: Page, name: string) {
  const list = fold(page, 'Kabel und Rollen im Plan').getByRole('listitem');
  return list.filter({ has: button(page, `Löschen: ${name}`) });
}

/** Reserves the last free tubes of a cable. */
async function reserve(page: Page, cable: string, heading: string, range: string) {
  const tubes = fold(plannedCable(page, cable), heading);
  await tubes.locator('summary').first().click();
  await tubes.getByText('Lokalen Reservebereich festlegen').click();
  await tubes.getByLabel('Gruppenbereich').fill(range);
  await button(tubes, 'Zuordnung prüfen').click();
  await button(tubes, 'Ausgewählte Gruppen lokal reservieren').click();
  await expect(plannedCable(page, cable)).toContainText('0 offen');
}

async function confirmDistribution(page: Page) {
  const distributed = page.getByLabel('Alle enthaltenen Kabel und ihre Tuben');
  await distributed.check();
  await button(page.locator('form', { has: distributed }), 'Speichern').click();
}

function button(place: Page | Locator, name: string) {
  return place.getByRole('button', { name, exact: true });
}

/** Returns the collapsible section with this heading. */
function fold(place: Page | Locator, heading: string) {
  return place.locator(`details:has(> summary:text-is("${heading}"))`);
}
