import type { Locator, Page } from '@playwright/test';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import type { StartedServer } from '../server/startServer.ts';
import { TestClient } from '../server/TestClient.ts';
import { expect, signIn, test } from './fixtures.ts';

test('markers and checkboxes of the same direction can be changed in turn without a conflict', {
  tag: '@objects',
}, async ({ page, server }) => {
  const { muffe, muffePath, cable } = findClosure(server);
  const refusals: string[] = [];
  page.on('response', (answer) => answer.status() === 409 && refusals.push(answer.url()));
  await signIn(page, 'crew1');
  await page.goto(`${muffePath}?onlineDetails=1`);
  await saveMarker(page, '100');

  await page.getByTestId('muffe-tile-works').click();
  const card = page.getByRole('listitem').filter({ hasText: 'VK 2 Lindenallee' });
  const direction = muffe.works.find(({ cableId }) => cableId === cable.id);
  await tick(card, 'Vorbereitung zum Spleißen');
  await tick(card, 'Kabellängenmarkierung angebracht');
  expect(direction).toMatchObject({ prepared: true });
  await expect(card.getByRole('group').first()).toContainText('Jonas Beck · ');
  expect(cable.ends[0]).toMatchObject({ marker: 100, physicalLabelInstalled: true });

  await page.goBack();
  await saveMarker(page, '110');
  expect(cable.ends[0]).toMatchObject({ marker: 110 });

  // The change is stored although its answer gets lost. The next change must build on it.
  await page.getByTestId('muffe-tile-works').click();
  server.testControls.injectFault({ method: 'PATCH', path: '/works/', what: { type: 'LOSE_ANSWER' } });
  await tick(card, 'Vorbereitung zum Spleißen', false);
  await tick(card, 'Kabellängenmarkierung angebracht', false);
  expect(direction).toMatchObject({ prepared: false });
  expect(cable.ends[0]).toMatchObject({ physicalLabelInstalled: false });
  expect(refusals).toEqual([]);
});

test('the office adds a connection once, renames it and removes it, without losing unsaved input', {
  tag: '@objects',
}, async ({ page, server }) => {
  const { project, muffe, muffePath } = findClosure(server);
  const linesNamed = (name: string) => [...project.cables.values()].filter((c) => c.lineIdentifier === name);
  await signIn(page, 'office');
  await page.goto(`${muffePath}/works`);

  const add = page.getByRole('button', { name: 'Verbindung hinzufügen' });
  await add.click();
  const target = page.getByRole('combobox', { name: /^Zielobjekt/ });
  await page.getByRole('button', { name: 'Zielobjekt suchen' }).click();
  await page.getByLabel('Zielobjekt suchen').fill('KVz 17');
  await expect(target.getByRole('option')).toHaveText(['Objekt auswählen', 'KVz 17 · Gartenstraße 17']);
  await target.selectOption({ index: 1 });
  await page.getByLabel('Leitungskennzeichnung').fill(' K17 ');
  await add.first().click();
  await page.getByRole('button', { name: 'Weiter bearbeiten' }).click();
  server.testControls.injectFault({ method: 'POST', path: '/connections$', what: { type: 'LOSE_ANSWER' } });
  await add.last().click();
  const card = page.getByRole('listitem').filter({ hasText: 'KVz 17 · Gartenstraße 17' });
  await expect(card).toContainText('Leitungskennzeichnung: K17');
  expect(linesNamed('K17')).toHaveLength(1);
  await expect(target).toHaveCount(0);

  const more = card.getByRole('button', { name: 'Mehr' });
  await more.click();
  await card.getByRole('button', { name: 'Kabellänge / Rohrdaten' }).click();
  await card.getByLabel('Kabellänge (m)').fill('120,5');
  // Checking this item increments the version that the half-filled form beside it sends, too.
  await tick(card, 'Vorbereitung zum Spleißen');
  for (const taker of [more, card.getByRole('button', { name: 'Leitungskennzeichnung ändern' })]) {
    await taker.click();
    await page.getByRole('button', { name: 'Weiter bearbeiten' }).click();
  }
  await card.getByRole('button', { name: 'Speichern' }).click();
  await expect(card).toContainText('Kabellänge (m): 120,5');

  await card.getByRole('button', { name: 'Leitungskennzeichnung ändern' }).click();
  await card.getByLabel('Leitungskennzeichnung').fill('K17 neu');
  await card.getByRole('button', { name: 'Speichern' }).click();
  await expect(card).toContainText('Leitungskennzeichnung: K17 neu');

  const remove = card.getByRole('button', { name: 'Verbindung entfernen' });
  server.testControls.injectFault({ path: '/deletion-preview$', what: { type: 'REFUSE', status: 500 } });
  await remove.click();
  await expect(card.getByRole('alert')).toBeVisible();
  await remove.click();
  await expect(page.getByRole('dialog')).toContainText('K17 neu zu KVz 17 · Gartenstraße 17 entfernen?');
  await page.getByRole('button', { name: 'Bestätigen' }).click();
  await expect(card).toHaveCount(0);
  await expect(page.locator('.directions')).toBeFocused();
  expect(linesNamed('K17 neu')).toHaveLength(0);
  await expect(
    page.getByRole('heading', { name: `Kabelverbindungen · ${muffe.works.length}` }),
  ).toBeVisible();
});

test('only the office may change connections', { tag: '@objects' }, async ({ page, server }) => {
  const { project, muffe, muffePath, cable } = findClosure(server);
  await signIn(page, 'crew1');
  await page.goto(`${muffePath}/works?onlineDetails=1`);
  await expect(page.getByRole('checkbox', { name: 'Gespleißt' }).first()).toBeVisible();
  await expect(page.getByRole('button', { name: /^Mehr$|Verbindung hinzufügen/ })).toHaveCount(0);

  const crew = await TestClient.signedIn(server.address, 'crew1');
  const connection = `/projects/${project.id}/connections/${cable.id}`;
  const target = findDemoRecord(project.kvz, 'number', 'KVz 17').id;
  const [direction] = muffe.works;
  for (const [method, path, body] of [
    ['POST', `${muffePath}/connections`, { targetType: 'KVZ', targetId: target, lineIdentifier: 'X' }],
    ['PATCH', `${muffePath}/works/${direction?.id}`, { bd: '1', version: direction?.version }],
    ['PATCH', connection, { lineIdentifier: 'X', version: cable.version }],
    ['GET', `${connection}/deletion-preview`, undefined],
    ['DELETE', connection, { version: cable.version }],
  ] as const) {
    const answer = await crew.send(method, path, body);
    expect([answer.status, answer.body.code], `${method} ${path}`).toEqual([403, 'FORBIDDEN']);
  }
});

function findClosure({ store }: StartedServer) {
  const project = findDemoRecord(store.records.projects, 'name', 'Auenviertel');
  const muffe = findDemoRecord(project.muffen, 'designation', 'M1');
  const cable = findDemoRecord(project.cables, 'cableDesignation', 'VK 2 Lindenallee');
  return { project, muffe, cable, muffePath: `/projects/${project.id}/muffen/${muffe.id}` };
}

/**
 * Enters the marker at the closure's end of "VK 2 Lindenallee". Starts from the closure's overview and returns to
 * it.
 */
async function saveMarker(page: Page, marker: string): Promise<void> {
  await page.getByTestId('muffe-tile-checklist').click();
  await page.getByTestId('muffe-checklist-cable-length-btn').click();
  const choice = page.getByTestId('muffe-cable-direction-select');
  const option = await choice.getByRole('option', { name: /VK 2 Lindenallee/ }).getAttribute('value');
  await choice.selectOption(option);
  await page.getByTestId('muffe-cable-marker-a').fill(marker);
  await page.getByTestId('muffe-cable-length-save').click();
  await expect(page.getByTestId('muffe-cable-length-saved')).toBeVisible();
  await page.getByTestId('muffe-cable-length-close').click();
  await page.goBack();
}

async function tick(card: Locator, name: string, isDone = true): Promise<void> {
  const box = card.getByRole('checkbox', { name });
  await box.setChecked(isDone);
  await expect(box).toBeEnabled();
  await expect(box).toBeChecked({ checked: isDone });
  await expect(card.getByRole('alert')).toHaveCount(0);
}
