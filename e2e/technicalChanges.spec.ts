import type { Page } from '@playwright/test';
import { completeDraft } from '../server/changes/completeDraft.ts';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { found } from '../server/Refusal.ts';
import { findActivePlan } from '../server/records/findPlan.ts';
import type { StartedServer } from '../server/startServer.ts';
import { TestClient } from '../server/TestClient.ts';
import { expect, signIn, test } from './fixtures.ts';

test('the end of a cable is corrected while crews use the old plans, and finished splices stay finished', {
  tag: '@objects',
}, async ({ page, browser, server }) => {
  test.setTimeout(120_000);
  const { path, project, cable, closure, planAt } = findBranch(server);
  const formerPlan = planAt('M1');
  const onDevice = await browser.newContext({ baseURL: server.address, locale: 'de-DE' });
  const crew = await onDevice.newPage();
  await signIn(crew, 'crew1');

  await signIn(page, 'office');
  await page.goto(`${path}/cables/${cable.id}`);
  await page.getByRole('button', { name: 'Verbindung korrigieren' }).click();
  await chooseEnd(page, 'B', 'M5');
  await explain(page, 'Endet laut Aufmaß in M5');
  await page.getByRole('button', { name: 'Änderungen prüfen' }).click();
  await expect(page.getByText(/M2.* → .*M5/)).toBeVisible();

  server.testControls.injectFault({
    method: 'POST',
    path: '/topology/stage$',
    what: { type: 'LOSE_ANSWER' },
  });
  await page.getByRole('button', { name: 'Änderung und Revisionen vorbereiten' }).click();
  await page.getByRole('link', { name: 'Technische Änderung öffnen' }).click();
  await expect(page.getByText('Endet laut Aufmaß in M5')).toBeVisible();
  expect([...project.technicalChanges.values()].filter(({ cableId }) => cableId === cable.id)).toHaveLength(
    1,
  );

  expect([planAt('M1'), cable.ends[1].point.id]).toEqual([formerPlan, closure('M2').id]);
  await finishNextSplice(crew);

  const review = page.getByRole('button', { name: 'Änderungen prüfen' });
  const apply = page.getByRole('button', { name: 'gemeinsam anwenden' });
  await review.click();
  await expect(page.getByText('Betroffene Pläne sind noch unvollständig')).toBeVisible();
  await expect(apply).toBeDisabled();
  for (const plan of project.plans.values()) {
    if (plan.status === 'DRAFT' && !plan.distributionConfirmed) completeDraft(project, plan);
  }
  await review.click();
  await expect(apply).toBeEnabled();

  await finishNextSplice(crew);
  await page.getByRole('checkbox', { name: /unveränderter Spleißungen übernehmen/ }).check();
  await page.getByLabel('Grund der Korrektur').fill('Dieselben Tuben');
  await apply.click();
  await expect(page.getByRole('alert')).toContainText('inzwischen geändert');
  await expect(apply).toHaveCount(0);
  await review.click();
  await apply.click();
  await expect(page.getByText('Angewendet').last()).toBeVisible();

  expect(formerPlan.status).toBe('SUPERSEDED');
  expect(planAt('M1').assignments.map(({ progress }) => progress.completionSource)).toEqual(
    Array(3).fill('CARRIED'),
  );
  await crew.goto(`/offline?project=${project.id}`);
  await crew.getByRole('button', { name: 'Gesamtes Projekt herunterladen' }).click();
  await expect(crew.getByText('Arbeitspaket vollständig lokal gespeichert')).toBeVisible({ timeout: 30_000 });
  await crew.goto(`${path}/muffen/${closure('M1').id}/works`);
  await expect(crew.getByText('S5 · M5 · Gartenweg 5').first()).toBeVisible();
  await onDevice.close();

  async function finishNextSplice(device: Page) {
    const splice = found(formerPlan.assignments.find(({ progress }) => !progress.completed));
    await device.goto(`${path}/splices/${splice.id}`);
    await device.getByRole('button', { name: 'Ausführung lokal erfassen' }).click({ timeout: 30_000 });
    await expect.poll(() => splice.progress.completed, { timeout: 30_000 }).toBe(true);
  }
});

test('cancelling the replacement of a cable leaves the old cable unchanged', { tag: '@objects' }, async ({
  page,
  server,
}) => {
  const { path, project, cable } = findBranch(server);
  const { cables, plans, muffen } = structuredClone(project);
  await signIn(page, 'office');
  await page.goto(`${path}/cables/${cable.id}`);
  await page.getByRole('button', { name: 'Verbindung korrigieren' }).click();
  await page.getByRole('button', { name: 'Abbrechen' }).click();
  await expect(page.getByLabel('Rolle')).toHaveCount(0);
  await page.getByRole('button', { name: 'Physisches Kabel ersetzen' }).click();
  await explain(page, 'Mantel beschädigt');
  await page.getByRole('button', { name: 'Abbrechen' }).click();
  await page.getByRole('button', { name: 'Weiter bearbeiten' }).click();
  const review = page.getByRole('button', { name: 'Änderungen prüfen' });
  await review.click();
  await expect(page.getByText('Bitte prüfen Sie Ihre Eingaben.')).toBeVisible();
  await page.getByLabel('Bezeichnung', { exact: true }).last().fill('VK 1 neu');
  await review.click();
  await expect(page.getByText('VK 1 Gartenweg → VK 1 neu')).toBeVisible();
  await page.getByRole('button', { name: 'Änderung und Revisionen vorbereiten' }).click();
  await page.getByRole('link', { name: 'Technische Änderung öffnen' }).click();

  await page.getByLabel('Grund der Korrektur').fill('Mantel ist repariert');
  await page.getByRole('button', { name: 'Änderung verwerfen' }).click();
  await page.getByRole('button', { name: 'Bestätigen' }).click();
  await expect(page.getByText('Verworfen').last()).toBeVisible();
  expect(project).toMatchObject({ cables, plans, muffen });
});

test('a draft reports that a colleague has discarded the technical change it belongs to', {
  tag: '@objects',
}, async ({ page, server }) => {
  const { path, project } = findBranch(server);
  const [staged] = project.technicalChanges.values();
  const draft = found(project.plans.get(found(staged?.planIds[0])));
  const discarded = (place: Page) =>
    place.getByText('Die technische Änderung zu diesem Entwurf wurde verworfen');
  const note = page.getByLabel('Beschreibung').last();
  await signIn(page, 'office');
  await page.goto(`${path}/network-planning/muffen/${draft.ownerId}/plan?plan=${draft.id}`);
  await note.fill('Mantel prüfen');
  const guided = await page.context().newPage();
  const known = guided.waitForResponse((answer) => answer.url().endsWith(`/splice-plans/${draft.id}`));
  await guided.goto(`${path}/splice-planning/muffen/${draft.ownerId}`);
  await known;
  const tools = guided.getByRole('link', { name: 'Sichere Änderung / Revision öffnen' });
  await expect(tools).toHaveAttribute('href', new RegExp(draft.id));

  const colleague = await TestClient.signedIn(server.address, 'office');
  const body = { version: staged?.version, confirmed: true, reason: 'Bleibt, wie es ist' };
  const answer = await colleague.send('POST', `${path}/technical-changes/${staged?.id}/cancel`, body);
  expect(answer.status).toBe(200);

  // Typed input can still be read, but buttons whose requests would fail are disabled.
  await expect(discarded(page)).toBeVisible({ timeout: 20_000 });
  await expect(note).toHaveValue('Mantel prüfen');
  await expect(page.getByRole('button', { name: 'Plan prüfen' })).toBeDisabled();
  await expect(page.getByRole('button', { name: 'Speichern' })).toBeDisabled();

  // The guided plan still links to the discarded draft, which it had loaded before.
  await tools.click();
  await expect(discarded(guided)).toBeVisible();
  await guided.goBack();
  await expect(discarded(guided)).toBeVisible();
  await tools.click();
  await expect(guided).toHaveURL(/advanced$/);
});

test('an employee can neither see nor change the technical changes of a cable', { tag: '@objects' }, async ({
  page,
  server,
}) => {
  const { path, project, cable } = findBranch(server);
  const [staged] = project.technicalChanges.values();
  await signIn(page, 'crew1');
  await page.goto(`${path}/cables/${cable.id}?onlineDetails=1`);
  await expect(page.getByText('Bd 1 · 12F')).toBeVisible();
  await expect(page.getByRole('button', { name: /Verbindung korrigieren|Kabel ersetzen/ })).toHaveCount(0);
  await page.goto(`${path}?tab=technicalChanges&change=${staged?.id}`);
  await expect(page.getByRole('alert')).toBeVisible();
  await expect(page.getByText(found(staged).input.reason)).toHaveCount(0);

  const crew = await TestClient.signedIn(server.address, 'crew1');
  const end = (index: 0 | 1) => ({ type: 'MUFFE', id: cable.ends[index].point.id, microductId: null });
  const run = { version: cable.version, mode: 'CORRECT', a: end(0), b: end(1), newRole: 'INCOMING' };
  const input = { ...run, reason: 'abc', reserveNewEnds: true, swapSides: false, orientationConfirmed: true };
  const confirmed = { version: 0, token: 'x', confirmed: true };
  for (const [method, where, body] of [
    ['POST', `/cables/${cable.id}/topology/preview`, input],
    ['POST', `/cables/${cable.id}/topology/stage`, { ...input, token: 'x', confirmed: true }],
    ['GET', '/technical-changes', undefined],
    ['GET', `/technical-changes/${staged?.id}`, undefined],
    ['POST', `/technical-changes/${staged?.id}/preview`, { version: 0 }],
    ['POST', `/technical-changes/${staged?.id}/apply`, { ...confirmed, carryUnchanged: false }],
    ['POST', `/technical-changes/${staged?.id}/cancel`, { version: 0, confirmed: true, reason: 'abc' }],
  ] as const) {
    const answer = await crew.send(method, path + where, body);
    expect([answer.status, answer.body.code], `${method} ${where}`).toEqual([403, 'FORBIDDEN']);
  }
});

/** The cable from M1 to M2 in Gartenstadt, with approved plans at both ends. */
function findBranch({ store }: StartedServer) {
  const project = findDemoRecord(store.records.projects, 'name', 'Gartenstadt');
  const closure = (name: string) => findDemoRecord(project.muffen, 'designation', name);
  return {
    project,
    path: `/projects/${project.id}`,
    cable: findDemoRecord(project.cables, 'cableDesignation', 'VK 1 Gartenweg'),
    closure,
    planAt: (name: string) => found(findActivePlan(project, closure(name).id)),
  };
}

async function chooseEnd(page: Page, side: 'A' | 'B', name: string) {
  const end = page.getByRole('group', { name: `Kabelende ${side}` });
  const objects = end.getByRole('combobox', { name: 'Objekt am Kabelende' });
  await objects.selectOption(await objects.getByText(name).getAttribute('value'));
}

async function explain(page: Page, reason: string) {
  await page.getByLabel('Rolle').selectOption('Ankommend');
  await page.getByLabel(/zunächst in Reserve/).check();
  await page.getByLabel('Grund der Korrektur').fill(reason);
}
