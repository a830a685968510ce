import type { Locator, Page } from '@playwright/test';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import type { StartedServer } from '../server/startServer.ts';
import { TestClient } from '../server/TestClient.ts';
import { expect, signIn, test } from './fixtures.ts';

test('the office lays each cable once despite a lost answer, and moves the end of an old cable to its POP', {
  tag: '@objects',
}, async ({ page, server }) => {
  const { path, project } = findProject(server);
  const muffe = findDemoRecord(project.muffen, 'designation', 'M1');
  const pop = findDemoRecord(project.pops, 'designation', 'PoP Aue');
  const named = (name: string) =>
    [...project.cables.values()].filter(({ cableDesignation }) => cableDesignation === name);
  await signIn(page, 'office');

  await page.goto(`${path}/muffen/${muffe.id}/details`);
  const muffeForm = await openFold(page, 'Kabel hinzufügen');
  await muffeForm.getByLabel('Bezeichnung').fill('VK 9 Lindenallee');
  await choose(muffeForm, 'KVz', 'KVz 1 · Lindenallee 1');
  await chooseDuct(muffeForm.getByRole('group', { name: 'Ende an dieser Muffe' }), '2 · Grün · 10 mm');
  await chooseDuct(muffeForm.getByRole('group', { name: 'Ende am Zielobjekt' }), '3 · Blau · 10 mm');
  server.testControls.injectFault({ method: 'POST', path: '/cables$', what: { type: 'LOSE_ANSWER' } });
  await save(muffeForm);
  await expect(muffeForm.getByText('Änderungen gespeichert.')).toBeVisible();
  await expect(muffeForm.getByRole('button', { name: 'Speichern' })).toBeDisabled();
  const ends = [{ point: { id: muffe.id } }, { point: { kind: 'Kvz' } }];
  expect(named('VK 9 Lindenallee')).toMatchObject([{ rezizCount: 96, ends }]);

  await page.goto(`${path}/pops/${pop.id}/cables`);
  const popForm = await openFold(page, 'PoP↔Muffe-Kabel anlegen');
  await popForm.getByLabel('Bezeichnung').fill('HK 9 Auenstraße');
  await choose(popForm, 'Muffe', 'S1 · M1 · Auenstraße 4');
  await chooseDuct(popForm.getByRole('group', { name: 'PoP' }), '4 · Gelb · 10 mm');
  await save(popForm);
  await expect(popForm.getByText('Änderungen gespeichert.')).toBeVisible();
  expect(named('HK 9 Auenstraße')).toMatchObject([{ rezizCount: 288, fibersPerTube: 12, origin: 'POP' }]);
  await expect(page.getByText('HK 9 Auenstraße').first()).toBeVisible();

  const [old] = named('Altkabel 7');
  await page.goto(`${path}/cables/${old?.id}`);
  const transfer = await openFold(page, 'Kabelende manuell zum PoP übertragen');
  await choose(transfer, 'PoP', 'PoP Aue · Bahnhofstraße 1');
  await transfer.getByLabel('Grund und bestätigte Topologie').fill('Lageplan vom Mai');
  // The label of this end is already installed, which a second checkbox acknowledges.
  for (const box of await transfer.getByRole('checkbox').all()) await box.check();
  await transfer.getByRole('button', { name: 'Kabelende manuell zum PoP übertragen' }).click();
  await expect(page.getByRole('heading', { name: 'Kabelende B · PoP Aue' })).toBeVisible();
  await expect(transfer).toHaveCount(0);
  expect(old?.ends[1].point).toEqual({ kind: 'Pop', id: pop.id });
});

test('naming a tube keeps other unsaved input, and choosing a drum by keyboard sends a single request', {
  tag: '@objects',
}, async ({ page, server }) => {
  const { path, project } = findProject(server);
  const cable = findDemoRecord(project.cables, 'cableDesignation', 'Altkabel 7');
  const drumWrites: string[] = [];
  page.on('request', (request) => {
    if (request.url().endsWith('/drum')) drumWrites.push(request.postData() ?? '');
  });
  await signIn(page, 'office');
  await page.goto(`${path}/cables/${cable.id}`);

  const marker = page.getByLabel('Werksmarkierung (m)').first();
  await marker.fill('120,5');
  const second = await openFold(page, 'HK-Bd 2 · 12F');
  await second.getByLabel('Bezeichnung').fill('Schule');
  const first = await openFold(page, 'HK-Bd 1 · 12F');
  await first.getByLabel('Bezeichnung').fill('Rathaus');
  await save(first);
  await expect(page.getByText('HK-Bd 1 · 12F · Rathaus')).toBeVisible();
  await save(second);
  await expect(page.getByText('HK-Bd 2 · 12F · Schule')).toBeVisible();
  await expect(marker).toHaveValue('120,5');

  const drum = page.getByLabel('Kabeltrommel');
  await drum.focus();
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('ArrowDown');
  const chosen = await drum.inputValue();
  expect(drumWrites).toEqual([]);
  await page.keyboard.press('Enter');
  await expect.poll(() => cable.cableDrumId).toBe(chosen);
  await expect(drum).toBeFocused();
  expect(drumWrites).toHaveLength(1);
});

test('an employee neither sees nor may use the office’s functions for cables', {
  tag: '@objects',
}, async ({ page, server }) => {
  const { path, project } = findProject(server);
  const { id, version, tubeIds } = findDemoRecord(project.cables, 'cableDesignation', 'Altkabel 7');
  const muffe = findDemoRecord(project.muffen, 'designation', 'M1');
  const pop = findDemoRecord(project.pops, 'designation', 'PoP Aue');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 1');
  await signIn(page, 'crew1');
  await page.goto(`${path}/cables/${id}?onlineDetails=1`);
  await (await openFold(page, 'HK-Bd 1 · 12F')).getByText('Herkunft der Daten').waitFor();
  await expect(page.getByLabel('Bezeichnung')).toHaveCount(0);
  for (const title of ['Kabelaufbau festlegen', 'zum PoP übertragen', 'Mikrorohr am Kabelende zuordnen']) {
    await expect(page.getByText(title), title).toHaveCount(0);
  }

  const crew = await TestClient.signedIn(server.address, 'crew1');
  const construction = { rezizCount: 48, fibersPerTube: 12 };
  const toKvz = { sourceMuffeId: muffe.id, targetType: 'KVZ', targetId: kvz.id };
  const confirmed = { confirmed: true, acknowledgeCompletedWork: true, reason: 'x' };
  for (const [method, where, body] of [
    ['POST', '/cables', { ...construction, ...toKvz }],
    ['POST', `/pops/${pop.id}/cables`, { ...construction, muffeId: muffe.id }],
    ['PATCH', `/cables/${id}`, { ...construction, version }],
    ['PATCH', `/cables/${id}/tubes/${tubeIds[0]}`, { designation: 'x', version }],
    ['PATCH', `/cables/${id}/ends/A`, { microductId: null, version: 0 }],
    ['POST', `/connections/${id}/transfer-to-pop`, { ...confirmed, popId: pop.id, side: 'B', version }],
  ] as const) {
    const answer = await crew.send(method, path + where, body);
    expect([answer.status, answer.body.code], `${method} ${where}`).toEqual([403, 'FORBIDDEN']);
  }
});

function findProject({ store }: StartedServer) {
  const project = findDemoRecord(store.records.projects, 'name', 'Auenviertel');
  return { project, path: `/projects/${project.id}` };
}

async function openFold(page: Page, title: string): Promise<Locator> {
  const fold = page.locator('details').filter({ has: page.locator('summary').getByText(title) });
  await fold.locator('summary').first().click();
  return fold;
}

async function choose(place: Locator, list: string, label: string) {
  await place.getByRole('combobox', { name: list, exact: true }).selectOption({ label });
}

async function chooseDuct(end: Locator, label: string) {
  const bundles = end.getByRole('combobox', { name: 'Mikrorohrverband', exact: true });
  await bundles.selectOption(await bundles.getByText('MRV 14 Aue').getAttribute('value'));
  await choose(end, 'Mikrorohr', label);
}

function save(form: Locator) {
  return form.getByRole('button', { name: 'Speichern' }).click();
}
