import { findDemoRecord } from '../server/findDemoRecord.ts';
import { found } from '../server/Refusal.ts';
import { findActivePlan } from '../server/records/findPlan.ts';
import { TestClient } from '../server/TestClient.ts';
import { expect, signIn, test } from './fixtures.ts';

test('tubes are placed on splice units despite a colleague’s concurrent change and a lost answer', {
  tag: '@network-planning',
}, async ({ page, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Birkenpark');
  const pop = findDemoRecord(project.pops, 'designation', 'P2');
  const cable = findDemoRecord(project.cables, 'cableDesignation', 'C6');
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const tube = (number: number) => page.getByRole('checkbox', { name: `Bd ${number}` });
  const evs = (number: number) => page.getByRole('checkbox', { name: `EVS ${number} ` });
  const row = (number: number) => page.getByRole('listitem').filter({ hasText: `Bd ${number}` });

  await signIn(page, 'office');
  await page.goto(`/projects/${project.id}/splice-planning/popEvs/${pop.id}`);
  await page.getByLabel('Physisches Kabel').selectOption({ index: 1 });
  await expect(tube(7)).toBeDisabled();
  await button('Alle auswählen').click();
  await tube(6).uncheck();
  await button('Weiter — EVS auswählen').click();
  await evs(2).check();

  // The result of a preview is ignored if the selection has changed since its request.
  let letPass = () => {};
  const changed = new Promise<void>((resolve) => {
    letPass = resolve;
  });
  await page.route('**/preview', (route) => changed.then(() => route.continue()), { times: 1 });
  const answered = page.waitForResponse('**/preview');
  await button('Zuordnung prüfen').click();
  await evs(5).check();
  letPass();
  await (await answered).finished();
  await expect(button('Zuordnung prüfen')).toBeEnabled();

  await button('Zuordnung prüfen').click();
  await button('Zuordnung HK-Bd 1 ändern').click();
  await page.getByLabel('Freie Position').selectOption('EVS 5 · Kassette 3 / B · 13–24');
  await expect(row(1)).toContainText('EVS 5 · Kassette 3 / B');

  // In the meantime, a colleague starts the plan and reserves one of the chosen tubes.
  const colleague = await TestClient.signedIn(server.address, 'office2');
  const base = `/projects/${project.id}`;
  const { id, version } = (await colleague.send('POST', `${base}/pops/${pop.id}/splice-plans`, {})).body;
  const planPath = `${base}/pop-splice-plans/${id}`;
  const included = await colleague.send('PUT', `${planPath}/cables/${cable.id}`, { version });
  const reserved = await colleague.send('POST', `${planPath}/reserves`, {
    version: included.body.version,
    tubeIds: cable.tubeIds.slice(1, 2),
  });
  expect(reserved.status).toBe(200);

  await button('Plan speichern').click();
  await expect(page.getByText('Die Planung wurde inzwischen geändert.')).toBeVisible();
  await button('Aktuelle Daten laden – Auswahl behalten').click();
  await expect(tube(1)).toBeChecked();
  await expect(tube(2)).toBeChecked();
  await expect(tube(6)).not.toBeChecked();
  await button('Weiter — EVS auswählen').click();
  await button('Zuordnung prüfen').click();
  await expect(row(1)).toContainText('EVS 5 · Kassette 3 / B');

  server.testControls.injectFault({ method: 'POST', path: '/save$', what: { type: 'LOSE_ANSWER' } });
  await button('Plan speichern').click();
  await expect(page.getByText('Plan gespeichert')).toBeVisible();
  await expect(tube(1)).toBeDisabled();

  await button('Plan freigeben').click();
  await expect(page.getByText('Plan freigegeben')).toBeVisible();
  const plan = found(findActivePlan(project, pop.id));
  const placed = cable.tubeIds.filter((tubeId) =>
    plan.assignments.some(({ sourceTubeId }) => sourceTubeId === tubeId),
  );
  expect(placed).toEqual([0, 1, 2, 3, 4].map((index) => cable.tubeIds[index]));
  expect(plan.reserves).toHaveLength(3);
  expect([...project.evs.values()].filter(({ number }) => number === 5)).toHaveLength(1);
});

test('a newly added EVS accepts tubes once its occupancy is confirmed', {
  tag: '@network-planning',
}, async ({ page, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Birkenpark');
  const pop = findDemoRecord(project.pops, 'designation', 'P2');
  const button = (name: string) => page.getByRole('button', { name });
  const evs = (number: number) => page.getByRole('checkbox', { name: `EVS ${number} ` });

  await signIn(page, 'office');
  await page.goto(`/projects/${project.id}/pops/${pop.id}/evs`);
  await page.getByText('EVS anlegen').click();
  await page.getByLabel('EVS-Nummer im Projekt').fill('5');
  await button('Speichern').click();
  await expect(page.getByText('EVS 5', { exact: true })).toBeVisible();

  await page.goto(`/projects/${project.id}/splice-planning/popEvs/${pop.id}`);
  await page.getByLabel('Physisches Kabel').selectOption({ index: 1 });
  await page.getByRole('checkbox', { name: 'Bd 1' }).check();
  await button('Weiter — EVS auswählen').click();
  await expect(page.getByText('EVS 1Gehört zu einem anderen PoP')).toBeVisible();
  await expect(evs(5)).toBeDisabled();
  await page.getByText('EVS 5: Belegung prüfen').click();
  await page.getByLabel('Prüfkommentar / Begründung').fill('Neu eingebaut');
  await page.getByRole('checkbox', { name: 'Tatsächliche EVS-Belegung geprüft' }).check();
  await button('Tatsächliche EVS-Belegung geprüft').click();
  await evs(5).check();
  await button('Zuordnung prüfen').click();
  await expect(page.getByRole('listitem').filter({ hasText: 'Bd 1' })).toContainText(
    'EVS 5 · Kassette 1 / A',
  );
});
