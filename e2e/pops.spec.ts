import type { Page } from '@playwright/test';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import type { StartedServer } from '../server/startServer.ts';
import { TestClient } from '../server/TestClient.ts';
import { expect, signIn, test } from './fixtures.ts';

test('an administrator adds a POP, an EVS and a source document once each, despite lost answers', {
  tag: '@objects',
}, async ({ page, server }) => {
  const { project, path } = findSite(server);
  await signIn(page, 'office');
  await page.goto(`${path}/popEvs`);
  const opener = page.getByRole('button', { name: 'PoP anlegen' });
  await opener.click();
  await page.getByRole('textbox', { name: 'Bezeichnung' }).fill(' PoP Nord ');
  await page.getByRole('textbox', { name: 'Adresse' }).fill('Nordwall 3');
  await opener.click();
  await page.getByRole('button', { name: 'Weiter bearbeiten' }).click();
  await loseAnswer(server, '/pops$', () => save(page));
  await expect(page.getByRole('textbox', { name: 'Bezeichnung' })).toHaveCount(0);
  await page
    .getByRole('link', { name: /PoP Nord/ })
    .first()
    .click();
  await expect(page.getByRole('heading', { name: 'PoP Nord' })).toBeVisible();
  expect([...project.pops.values()].filter(({ designation }) => designation === 'PoP Nord')).toHaveLength(1);

  await page.getByTestId('pop-tile-evs').click();
  await page.locator('summary', { hasText: 'EVS anlegen' }).click();
  const number = page.getByLabel('EVS-Nummer im Projekt');
  await save(page);
  await expect(page.getByRole('alert')).toHaveText('Bitte prüfen Sie Ihre Eingaben.');
  for (const impossible of ['0', '1000001', '1,5']) {
    await number.fill(impossible);
    await expect(page.getByRole('button', { name: 'Speichern' }), impossible).toBeDisabled();
  }
  await number.fill('1');
  await save(page);
  await expect(page.getByRole('alert')).toHaveText('Diese EVS-Nummer ist im Projekt vergeben.');
  await number.fill('77');
  await loseAnswer(server, '/evs$', () => save(page));
  await expect(page.getByRole('link', { name: 'EVS 77' })).toBeVisible();
  expect([...project.evs.values()].filter((evs) => evs.number === 77)).toHaveLength(1);
  await page.goBack();
  await expect(page.getByTestId('pop-tile-evs')).toContainText('1');

  await page.getByTestId('pop-tile-details').click();
  await page.locator('summary', { hasText: 'Quelldokumente' }).click();
  await page.getByLabel('Dokumenttitel').fill('Spleißplan Nord');
  await page.getByLabel('Dokumentversion').fill('B');
  await loseAnswer(server, '/source-documents$', () => save(page));
  await expect(page.getByText('Änderungen gespeichert.')).toBeVisible();
  expect(project.sourceDocuments).toMatchObject([{ title: 'Spleißplan Nord', documentVersion: 'B' }]);
});

test('a comment at an EVS refers to the position whose button was clicked last', { tag: '@objects' }, async ({
  page,
  server,
}) => {
  const { project, path, popId } = findSite(server);
  await signIn(page, 'crew1');
  await page.goto(`${path}/pops/${popId}/evs/${findDemoRecord(project.evs, 'number', 1).id}`);
  const cassette = page.locator('section', { has: page.getByRole('heading', { name: 'Kassette 1' }) });
  await expect(cassette).toContainText('Spleißung ausgeführt');
  const press = () => cassette.getByRole('button', { name: 'Kassette 1 / B' }).click();
  const scope = page.getByLabel('Bezug');
  const text = page.getByRole('textbox', { name: 'Kommentar' });
  const label = 'HK 1 Bahnhofstraße · HK-Bd 2 → EVS 1 / Kassette 1 / B';
  const send = async (said: string) => {
    await text.fill(said);
    await page.getByRole('button', { name: 'Kommentar hinzufügen', exact: true }).click();
    return page.getByRole('listitem').filter({ hasText: said });
  };

  await press();
  await expect(text).toBeFocused();
  await expect(text).toBeInViewport();
  await expect(scope.locator('option:checked')).toHaveText(label);
  await scope.selectOption('');
  await page.evaluate(() => window.scrollTo(0, 0));
  await press();
  await expect(text).toBeInViewport();
  await expect(await send('Faser gebrochen.')).toContainText(label);
  await expect(await send('Raum ist feucht.')).toContainText('Allgemeiner Kommentar');
});

test('an employee only sees the EVS in use, and can’t change what the office manages', {
  tag: '@objects',
}, async ({ page, server }) => {
  const { path, popId } = findSite(server);
  await signIn(page, 'crew1');
  await page.goto(`${path}/popEvs`);
  await expect(page.getByRole('link', { name: /PoP Aue/ }).first()).toBeVisible();
  await expect(page.getByRole('button', { name: 'PoP anlegen' })).toHaveCount(0);
  const popPath = `${path}/pops/${popId}`;
  await page.goto(`${popPath}/evs?onlineDetails=1`);
  await expect(page.getByRole('link', { name: 'EVS 1' })).toBeVisible();
  await expect(page.getByRole('link', { name: 'EVS 2' })).toHaveCount(0);
  await expect(page.getByText('EVS anlegen')).toHaveCount(0);
  await page.getByRole('link', { name: 'EVS 1' }).click();
  await page.getByRole('link', { name: 'Zurück zum PoP' }).click();
  await expect(page.getByTestId('pop-header-card')).toBeVisible();
  await page.goto(`${popPath}/cables?onlineDetails=1`);
  await expect(page.getByRole('link', { name: /HK 1 Bahnhofstraße/ })).toBeVisible();
  await expect(page.getByText('PoP↔Muffe-Kabel anlegen')).toHaveCount(0);
  await page.goto(`${popPath}/details?onlineDetails=1`);
  await expect(page.getByRole('alert')).toHaveText(/keine Berechtigung/);

  const crew = await TestClient.signedIn(server.address, 'crew1');
  for (const [to, body] of [
    ['pops', { designation: 'Mine' }],
    [`pops/${popId}/evs`, { number: 9 }],
    ['source-documents', { title: 'Mine', documentVersion: '1' }],
  ] as const) {
    const answer = await crew.send('POST', `${path}/${to}`, body);
    expect([answer.status, answer.body.code], to).toEqual([403, 'FORBIDDEN']);
  }
});

function save(page: Page) {
  return page.getByRole('button', { name: 'Speichern' }).click();
}

/** The server stores the change, but its answer gets lost. */
async function loseAnswer({ testControls }: StartedServer, path: string, act: () => Promise<void>) {
  testControls.injectFault({ method: 'POST', path, what: { type: 'LOSE_ANSWER' } });
  await act();
}

function findSite({ store }: StartedServer) {
  const project = findDemoRecord(store.records.projects, 'name', 'Auenviertel');
  const popId = findDemoRecord(project.pops, 'designation', 'PoP Aue').id;
  return { project, path: `/projects/${project.id}`, popId };
}
