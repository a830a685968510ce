import { createEvs } from '../server/changes/createPop.ts';
import { addPlan, spliceRange } from '../server/demo/addPlan.ts';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { found } from '../server/Refusal.ts';
import { TestClient } from '../server/TestClient.ts';
import { layRow } from './layRow.ts';
import { expect, signIn, test } from './road.ts';
import { listDarkTubes } from './walkLight.ts';

test('a reserve goes to a new cabinet after a colleague’s change, and all that was spliced stays', {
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

  // A colleague takes the second reserve for the same cabinet.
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
  // That it is done turns out though the answer gets lost.
  server.switches.disturb({ method: 'POST', path: '/confirm$', what: { type: 'LOSE_ANSWER' } });
  await page.getByRole('button', { name: 'Änderungen bestätigen' }).click();
  await page.waitForURL(`**/muffen/${muffe.id}`);

  const { revision, assignments } = activePlan();
  expect(revision).toBe(4);
  expect(assignments.slice(0, progress.length).map((splice) => splice.progress)).toEqual(progress);
  expect(assignments.slice(progress.length).map(({ targetTubeId }) => targetTubeId)).toEqual([
    cable.tubeIds[0],
  ]);
});

test('a reserve without light is named with what keeps it, and one that a house needs is given away only on purpose', {
  tag: '@splice-plans',
}, async ({ page, server }) => {
  const { project, pop, closures, kvz } = layRow(
    server,
    [0, 1],
    [{ name: 'KVz 1', at: 2, activeGroups: [1, 2, 3, 4] }],
  );
  const [first, second, cabinet] = [found(closures[0]), found(closures[1]), found(kvz[0])];
  const change = server.store.changeBy(findDemoRecord(server.store.records.users, 'login', 'office'));
  const cable = (name: string) => findDemoRecord(project.cables, 'lineIdentifier', name);
  const [trunk, link, feeder] = [cable('HK 1'), cable('HK 2'), cable('KVz 1')];
  const evs = createEvs(project, change, pop.id, { number: 90, note: null });
  // Of what the last closure has, the POP lights two tubes and keeps the third; the others end at the closure between.
  addPlan(project, change, {
    owner: { kind: 'Pop', id: pop.id },
    status: 'APPROVED',
    cables: [[trunk, null]],
    splices: [
      { source: [trunk, 1], position: [evs, 1, 'A'] },
      { source: [trunk, 2], position: [evs, 1, 'B'] },
    ],
  });
  addPlan(project, change, {
    owner: { kind: 'Muffe', id: first.id },
    status: 'APPROVED',
    cables: [
      [trunk, 'INCOMING'],
      [link, 'OUTGOING'],
    ],
    splices: spliceRange([trunk, 1], [link, 1], 3),
  });
  addPlan(project, change, {
    owner: { kind: 'Muffe', id: second.id },
    status: 'APPROVED',
    cables: [
      [link, 'INCOMING'],
      [feeder, 'OUTGOING'],
    ],
    splices: [],
  });
  const drop = { sourceCable: 'HK 2', sourceTube: 2, fibers: 12, targetLabel: 'Lindenweg 2', note: null };
  project.muffen.set(second.id, { ...second, houseDrops: [{ id: change.newId(), ...drop }] });

  await signIn(page, 'office');
  await page.goto(`/projects/${project.id}/kvz/${cabinet.id}/allocate/${second.id}/${feeder.id}`);
  const reserve = (number: number) =>
    page.getByRole('listitem').filter({ has: page.getByLabel(`HK 2 HK-Bd ${number}`) });
  const facts = ['', 'Hausanschluss Lindenweg 2', 'ohne Licht · Reserve bei PoP Erle'];
  for (const [index, fact] of [...facts, 'ohne Licht · Reserve bei S1 · M1'].entries()) {
    const number = index + 1;
    await expect(reserve(number).locator('span')).toHaveText(`HK-Bd ${number} · Reserve${fact}`);
    await reserve(number).getByRole('combobox').selectOption(`Bd ${number}`);
  }
  await page.getByLabel('Grund für die technische Änderung').fill('Neuer KVz am Erlenweg');
  await page.getByRole('button', { name: 'Spleißplan prüfen' }).click();
  const unlit = page.getByRole('status').filter({ hasText: 'So bleiben ohne Licht' }).getByRole('listitem');
  await expect(unlit).toHaveText([
    'KVz 1 · Erlenweg 1 · Bd 3 (Reserve bei PoP Erle); Bd 4 (Reserve bei S1 · M1)',
  ]);
  await page.getByRole('button', { name: 'Änderungen bestätigen' }).click();
  const question = page.getByRole('dialog', { name: 'Hausanschluss belegen?' });
  await expect(question.getByRole('listitem')).toHaveText(/^Lindenweg 2 .*HK-Bd 2$/);
  await question.getByRole('button', { name: 'Bestätigen' }).click();
  await page.waitForURL(`**/muffen/${second.id}`);
  expect(listDarkTubes(project).map(({ keptAt }) => keptAt)).toEqual([pop.id, first.id]);
});
