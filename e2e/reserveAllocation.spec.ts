import { findDemoRecord } from '../server/findDemoRecord.ts';
import { found } from '../server/Refusal.ts';
import { findActivePlan } from '../server/records/findPlan.ts';
import { TestClient } from '../server/TestClient.ts';
import { expect, signIn, test } from './fixtures.ts';

test('a reserve can be spliced to a new cabinet despite a colleague’s change, and finished splices stay finished', {
  tag: '@splice-plans',
}, async ({ page, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Birkenpark');
  const muffe = findDemoRecord(project.muffen, 'designation', 'M1');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 102');
  const cable = findDemoRecord(project.cables, 'cableDesignation', 'C3');
  const activePlan = () =>
    found(
      [...project.plans.values()].find(
        ({ ownerId, status }) => ownerId === muffe.id && status === 'APPROVED',
      ),
    );
  const path = `/projects/${project.id}/muffen/${muffe.id}/reserve-allocation`;
  const ids = { kvzId: kvz.id, targetConnectionId: cable.id };

  await signIn(page, 'office');
  await page.goto(`/projects/${project.id}/kvz/${kvz.id}/allocate/${muffe.id}/${cable.id}`);
  await page.getByLabel('C1 HK-Bd 15').selectOption('Bd 1');
  await page.getByLabel('C1 HK-Bd 16').selectOption('Bd 1');
  await expect(page.getByText('Ein Bd wurde mehrfach ausgewählt.')).toBeVisible();
  await page.getByLabel('C1 HK-Bd 16').selectOption('Bd 2');
  await page.getByLabel('Grund für die technische Änderung').fill('Neuer KVz am Birkenring');
  await page.getByRole('button', { name: 'Spleißplan prüfen' }).click();
  await expect(page.getByText('C1 · HK-Bd 15 → C3 · Bd 1 → KVz 102')).toBeVisible();
  await expect(page.getByText('Neue Planrevision 3')).toBeVisible();

  // A colleague uses the second reserve for the same cabinet.
  const colleague = await TestClient.signedIn(server.address, 'office');
  const { body: view } = await colleague.send('GET', `${path}?${new URLSearchParams(ids)}`);
  const step = {
    ...ids,
    projectVersion: view.projectVersion,
    planVersion: view.planVersion,
    requestId: crypto.randomUUID(),
    reason: 'Eilt',
    pairs: [
      {
        sourceTubeId: view.sourceCables[0].reserves[1].tubeId,
        targetTubeId: view.targetCable.tubes[3].tubeId,
      },
    ],
  };
  const { token } = (await colleague.send('POST', `${path}/preview`, step)).body;
  expect((await colleague.send('POST', `${path}/confirm`, { ...step, token })).status).toBe(200);
  const progress = activePlan().assignments.map(({ progress }) => structuredClone(progress));

  await page.getByRole('button', { name: 'Änderungen bestätigen' }).click();
  await expect(page.getByText('Die Daten wurden inzwischen geändert.')).toBeVisible();
  await expect(page.getByText('Neue Planrevision 3')).toBeHidden();
  await expect(page.getByLabel('C1 HK-Bd 16')).toBeHidden();
  await expect(page.getByLabel('C1 HK-Bd 15')).toHaveValue(cable.tubeIds[0] ?? '');

  await page.getByRole('button', { name: 'Spleißplan prüfen' }).click();
  await expect(page.getByText('Neue Planrevision 4')).toBeVisible();
  // The answer gets lost, so the client must find out that the change was applied.
  server.testControls.injectFault({ method: 'POST', path: '/confirm$', what: { type: 'LOSE_ANSWER' } });
  await page.getByRole('button', { name: 'Änderungen bestätigen' }).click();
  await page.waitForURL(`**/muffen/${muffe.id}`);

  const { revision, assignments } = activePlan();
  expect(revision).toBe(4);
  expect(assignments.slice(0, progress.length).map((splice) => splice.progress)).toEqual(progress);
  expect(assignments.slice(progress.length).map(({ targetTubeId }) => targetTubeId)).toEqual([
    cable.tubeIds[0],
  ]);
});

test('a refused release stays on the screen with its error if a colleague has released the last splice', {
  tag: '@splice-plans',
}, async ({ page, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Birkenpark');
  const muffe = findDemoRecord(project.muffen, 'designation', 'M1');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 101');
  const cable = findDemoRecord(project.cables, 'cableDesignation', 'C2');
  await signIn(page, 'office');
  await page.goto(`/projects/${project.id}/kvz/${kvz.id}/allocate/${muffe.id}/${cable.id}`);
  const release = page.getByRole('region', { name: 'Geplante Zuordnung aufheben' });
  const splice = release.getByRole('option', { disabled: false }).nth(1);
  await release.getByRole('combobox').selectOption(await splice.getAttribute('value'));
  await release.getByRole('textbox').fill('Doch Reserve');
  await release.getByRole('button', { name: 'Freigabe prüfen' }).click();
  const confirm = release.getByRole('button', { name: 'Zuordnung aufheben' });
  await expect(confirm).toBeVisible();

  const plan = found(findActivePlan(project, muffe.id));
  plan.assignments = plan.assignments.filter(
    ({ targetTubeId }) => !cable.tubeIds.includes(targetTubeId ?? ''),
  );
  plan.version += 1;
  await confirm.click();
  await expect(release.getByRole('alert')).toContainText('inzwischen geändert');
  await expect(release.getByRole('textbox')).toHaveValue('Doch Reserve');
});
