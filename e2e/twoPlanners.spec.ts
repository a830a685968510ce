import type { Page } from '@playwright/test';
import { createCable } from '../server/changes/createCable.ts';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { found } from '../server/Refusal.ts';
import { findDraft } from '../server/records/findPlan.ts';
import { expect, signIn, test } from './fixtures.ts';
import { layNetwork } from './layNetwork.ts';

test('two planners work on the same closure and cabinet, and only lose choices that conflict', {
  tag: '@network-planning',
}, async ({ page, browser, baseURL, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Birkenpark');
  const muffe = findDemoRecord(project.muffen, 'designation', 'M2');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 103');
  const feeder = findDemoRecord(project.cables, 'cableDesignation', 'C5');
  const trunk = findDemoRecord(project.cables, 'cableDesignation', 'C4');
  const planning = `/projects/${project.id}/splice-planning`;
  const colleague = await (await browser.newContext({ baseURL })).newPage();
  await signIn(page, 'office');
  await signIn(colleague, 'office2');

  await page.goto(`${planning}/kvz/${kvz.id}`);
  await tick(page, 'Bd 1', 'Bd 2');
  await button(page, 'Speichern').click();
  await expect(page.getByText('Plan gespeichert')).toBeVisible();

  // Both planners have opened the cabinet, and each selects a different Bd.
  await colleague.goto(`${planning}/kvz/${kvz.id}`);
  await tick(page, 'Bd 4');
  await tick(colleague, 'Bd 3');
  await button(colleague, 'Speichern').click();
  await expect(colleague.getByText('Plan gespeichert')).toBeVisible();
  await button(page, 'Speichern').click();
  await goOnWithCurrentData(page);
  await button(page, 'Speichern').click();
  await expect(page.getByText('Plan gespeichert')).toBeVisible();
  expect(feeder.kvzPlan?.activeGroups.toSorted()).toEqual([1, 2, 3, 4]);

  // Both planners have opened the closure, and one uses an HK-Bd that the other has selected.
  await page.getByRole('link', { name: 'Muffen' }).click();
  await button(page, 'M2').click();
  await choosePairs(page, [
    [1, 1],
    [2, 2],
    [5, 3],
  ]);
  await colleague.goto(`${planning}/muffen/${muffe.id}`);
  await choosePairs(colleague, [[2, 4]]);
  await button(colleague, 'Plan speichern').click();
  await expect(colleague.getByText('Plan gespeichert')).toBeVisible();

  await button(page, 'Plan speichern').click();
  await goOnWithCurrentData(page);
  const lost = page.getByRole('listitem').filter({ hasText: 'HK-Bd 2 ist inzwischen belegt' });
  await expect(lost).toBeVisible();
  await expect(button(page, 'Plan speichern')).toBeDisabled();
  await lost.getByRole('button').click();
  await button(page, 'Plan speichern').click();
  await expect(page.getByText('Plan gespeichert')).toBeVisible();

  const splices = found(findDraft(project, muffe.id)).assignments.map(({ sourceTubeId, targetTubeId }) => [
    trunk.tubeIds.indexOf(sourceTubeId) + 1,
    feeder.tubeIds.indexOf(targetTubeId ?? '') + 1,
  ]);
  expect(splices).toEqual([
    [2, 4],
    [1, 1],
    [5, 3],
  ]);
});

test('two planners place tubes of the same cable at a POP, and the second only loses choices that conflict', {
  tag: '@network-planning',
}, async ({ page, browser, baseURL, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Birkenpark');
  const pop = findDemoRecord(project.pops, 'designation', 'P2');
  const cable = findDemoRecord(project.cables, 'cableDesignation', 'C6');
  const colleague = await (await browser.newContext({ baseURL })).newPage();
  await signIn(page, 'office');
  await signIn(colleague, 'office2');

  for (const [planner, numbers] of [
    [page, [1, 2, 3]],
    [colleague, [3, 4]],
  ] as const) {
    await planner.goto(`/projects/${project.id}/splice-planning/popEvs/${pop.id}`);
    await planner.getByLabel('Physisches Kabel').selectOption({ index: 1 });
    await tick(planner, ...numbers.map((number) => `Bd ${number}`));
    await review(planner, 2);
  }
  await button(colleague, 'Plan speichern').click();
  await expect(colleague.getByText('Plan gespeichert')).toBeVisible();

  // The colleague's plan has put all tubes that it doesn't place into reserve.
  await button(page, 'Plan speichern').click();
  await goOnWithCurrentData(page);
  await expect(page.getByRole('checkbox', { name: 'Bd 2' })).toBeChecked();
  const lost = page.getByRole('listitem').filter({ hasText: 'Bd 3 ist inzwischen belegt' });
  await expect(button(page, 'Weiter — EVS auswählen')).toBeDisabled();
  await lost.getByRole('button').click();
  await review(page);
  await button(page, 'Plan speichern').click();
  await expect(page.getByText('Plan gespeichert')).toBeVisible();

  // One more tube is taken from the reserve, and the answer to that gets lost.
  await button(page, 'Aus der Reserve zuordnen (2)').click();
  await tick(page, 'Bd 5');
  await review(page, 2);
  server.testControls.injectFault({ method: 'POST', path: '/save$', what: { type: 'LOSE_ANSWER' } });
  await button(page, 'Plan speichern').click();
  await expect(page.getByText('Plan gespeichert')).toBeVisible();

  const { assignments, reserves } = found(findDraft(project, pop.id));
  const numberOf = (tubeId: string) => cable.tubeIds.indexOf(tubeId) + 1;
  expect(assignments.map(({ sourceTubeId }) => numberOf(sourceTubeId))).toEqual([3, 4, 1, 2, 5]);
  expect(new Set(assignments.map(({ positionId }) => positionId)).size).toBe(5);
  expect(reserves.map(({ tubeId }) => numberOf(tubeId)).toSorted()).toEqual([6, 7, 8]);
});

test('a colleague’s cable that the user finds while adding one at a POP is selected', {
  tag: '@network-planning',
}, async ({ page, server }) => {
  const { project, pop, muffe } = layNetwork(server, []);
  await signIn(page, 'office');
  await page.goto(`/projects/${project.id}/splice-planning/popEvs/${pop.id}`);
  await expect(button(page, 'Kabel hinzufügen')).toBeVisible();
  const change = server.store.changeBy(findDemoRecord(server.store.records.users, 'login', 'office'));
  createCable(project, change, {
    a: { kind: 'Pop', id: pop.id },
    b: { kind: 'Muffe', id: muffe.id },
    lineIdentifier: 'HK 2',
    construction: { rezizCount: 96, fibersPerTube: 12 },
    fields: { cableDesignation: 'Südkabel' },
  });
  await button(page, 'Kabel hinzufügen').click();
  await page.getByLabel('Zielpunkt').selectOption('S1 · M1 · Muffenweg 1');
  await button(page, 'Südkabel').click();
  await expect(page.getByLabel('Physisches Kabel').locator('option:checked')).toContainText('Südkabel');
});

test('what a planner has typed stays on the screen when a colleague approves the plan or applies the import', {
  tag: '@network-planning',
}, async ({ page, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Birkenpark');
  const muffe = findDemoRecord(project.muffen, 'designation', 'M2');
  const applications = [...project.importApplications.values()];
  const application = found(applications.find(({ status }) => status === 'DRAFT'));
  const alert = page.getByRole('alert');
  await signIn(page, 'office');

  await page.goto(`/projects/${project.id}/documents/${application.documentId}?tab=import`);
  await button(page, 'Dokument öffnen').first().click();
  await button(page, 'Schacht · S40').click();
  const address = page.getByLabel('Adresse');
  await address.fill('Uferweg 40b');
  await page.getByLabel('Prüfkommentar / Begründung').last().fill('Vor Ort gesehen');
  application.status = 'APPLIED';
  await button(page, 'Geprüften Vorschlag bestätigen').click();
  await expect(alert).toHaveText('Ein angewendeter Import ist unveränderlich.');
  await expect(address).toHaveValue('Uferweg 40b');

  page.on('dialog', (question) => question.accept());
  await page.goto(`/projects/${project.id}/muffen/${muffe.id}/details`);
  const note = page.getByLabel('Beschreibung').last();
  await note.fill('Tube 3 ist geknickt');
  found(findDraft(project, muffe.id)).status = 'APPROVED';
  await expect(page.getByText('Freigegeben · Revision 1')).toBeVisible();
  await page.getByRole('button', { name: 'Speichern', exact: true }).last().click();
  await expect(alert).toContainText('Dieser Plan ist unveränderlich');
  await expect(note).toHaveValue('Tube 3 ist geknickt');
});

const button = (page: Page, name: string) => page.getByRole('button', { name });

async function tick(page: Page, ...names: readonly string[]) {
  for (const name of names) await page.getByRole('checkbox', { name }).check();
}

async function goOnWithCurrentData(page: Page) {
  await expect(page.getByRole('alert').filter({ hasText: 'inzwischen geändert' })).toBeVisible();
  await button(page, 'Aktuelle Daten laden – Auswahl behalten').click();
  await expect(page.getByRole('alert').filter({ hasText: 'inzwischen geändert' })).toBeHidden();
}

/** Previews the placement of the selected tubes, and first selects an EVS if one is given. */
async function review(page: Page, evs?: number) {
  await button(page, 'Weiter — EVS auswählen').click();
  if (evs) await tick(page, `EVS ${evs} `);
  await button(page, 'Zuordnung prüfen').click();
}

/** Pairs tubes of the trunk with tubes of the cabinet's cable, by their numbers. */
async function choosePairs(page: Page, pairs: readonly (readonly [trunk: number, cabinet: number])[]) {
  await button(page, 'KVz 103').click();
  await tick(page, ...pairs.map(([trunk]) => `HK-Bd ${trunk}`));
  await button(page, 'Ausgewählte zuordnen').click();
  for (const [trunk, cabinet] of pairs) {
    await page.getByRole('combobox', { name: `HK-Bd ${trunk} ·` }).selectOption(`Bd ${cabinet}`);
  }
  await button(page, 'Zuordnungen übernehmen').click();
}
