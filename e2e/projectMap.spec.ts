import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import { strFromU8, unzipSync } from 'fflate';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import type { StartedServer } from '../server/startServer.ts';
import { TestClient } from '../server/TestClient.ts';
import { expect, goOffline, signIn, test } from './fixtures.ts';

test.use({ serviceWorkers: 'allow' });

test('the office looks up coordinates by address, and can enter them despite an interrupted connection', {
  tag: '@views',
}, async ({ page, context, server }) => {
  const project = await openMap(page, server, 'office');
  await press(page, 'Koordinaten aus Adressen ermitteln');
  await expect(page.getByText('Aktualisiert: 2, nicht gefunden: 2, übersprungen: 61')).toBeVisible();
  await page.getByText('Adressen ohne gefundene Koordinaten (2)').click();
  await expect(page.getByText('S28 · M6 · Flurstück 112/4 (Adresse nicht gefunden)')).toBeVisible();
  await expect(cardOf(page, 'KVz 2')).toContainText(/Lindenallee 2\s*\d\d\.\d{6}, \d\d\.\d{6}/);
  expect(findDemoRecord(project.kvz, 'number', 'KVz 2').latitude).not.toBeNull();

  const card = cardOf(page, 'S28 · M6');
  await page.getByRole('searchbox').fill('m6');
  await press(card, 'Koordinaten eingeben');
  await card.getByLabel('Breitengrad').fill('52,52');
  await context.setOffline(true);
  await expect(page.getByRole('status').getByText(/^Offline$/)).toBeVisible();
  await card.getByLabel('Längengrad').fill('13,41');
  await press(card, 'Speichern');
  await expect(card.getByRole('alert')).toBeVisible();
  await context.setOffline(false);
  await expect(page.getByRole('status').getByText(/^Online$/)).toBeVisible();
  await press(card, 'Speichern');
  await expect(card).toContainText('52.520000, 13.410000');
  const schacht = findDemoRecord(project.schachts, 'number', 'S28');
  expect(schacht).toMatchObject({ latitude: 52.52, longitude: 13.41 });
});

test('a crew can save its GPS position for a closure, but can’t enter coordinates or look up addresses', {
  tag: '@views',
}, async ({ page, context, server }) => {
  await context.grantPermissions(['geolocation']);
  await context.setGeolocation({ latitude: 52.51, longitude: 13.41, accuracy: 6 });
  const project = await openMap(page, server, 'crew1');
  await page.getByRole('tab', { name: 'Ohne Koordinaten (4)' }).click();
  const card = cardOf(page, 'S2 · M3');
  await press(card, 'Mit meinem GPS präzisieren');
  await expect(page.getByRole('dialog')).toContainText('S2 · M3: Breite 52.510000, Länge 13.410000');
  await context.setOffline(true);
  await expect(page.getByText('Offline', { exact: true })).toBeVisible();
  await context.setOffline(false);
  await expect(page.getByText('Online', { exact: true })).toBeVisible();
  await press(page, 'Bestätigen');
  await expect(card.getByText('GPS-Koordinaten gespeichert.')).toBeVisible();
  await expect(page.getByRole('tab', { name: 'Ohne Koordinaten (3)' })).toBeVisible();
  await expect(card).toContainText('52.510000, 13.410000');
  const schacht = findDemoRecord(project.schachts, 'number', 'S2');
  expect(schacht).toMatchObject({ latitude: 52.51, longitude: 13.41 });
  await goOffline(page);
  await expect(page.getByText('Offline', { exact: true })).toBeVisible();
  await expect(card).toContainText('52.510000, 13.410000');

  await expect(page.getByRole('button', { name: /aus Adressen|Koordinaten eingeben/ })).toHaveCount(0);
  const crew = await TestClient.signedIn(server.address, 'crew1');
  const map = `/projects/${project.id}/map`;
  const place = { latitude: 48, longitude: 11, source: 'MANUAL', version: schacht.version };
  for (const [method, path, body] of [
    ['PATCH', `${map}/coordinates/Schacht/${schacht.id}`, place],
    ['POST', `${map}/geocode`, { overwriteExisting: false }],
  ] as const) {
    expect(await crew.send(method, path, body)).toMatchObject({ status: 403, body: { code: 'FORBIDDEN' } });
  }

  await context.setOffline(true);
  await expect(page.getByRole('button', { name: 'Projektkarte öffnen (.kml)' })).toBeVisible();
  const way = card.getByRole('link', { name: 'Navigation' });
  await expect(way).toHaveAttribute('href', 'geo:52.51,13.41?q=52.51,13.41(S2%20%C2%B7%20M3)');
});

test('map files from the server and from an offline device contain the same places', {
  tag: '@views',
}, async ({ page, server }) => {
  const { comments } = findAuenviertel(server);
  // The map only contains the newest comments.
  const comment = [...comments.values()].at(-1);
  if (!comment) throw new Error('Nobody has commented on anything');
  comment.text = 'Deckel & Rahmen < 5 cm';
  await openMap(page, server, 'crew1');

  const archive = unzipSync(
    await downloadFrom(page, 'Projektkarte öffnen (.kmz)', 'Duderedi_Auenviertel.kmz'),
  );
  const [fromServer = ''] = Object.values(archive).map((bytes) => strFromU8(bytes));
  await goOffline(page);
  const written = await downloadFrom(page, 'Projektkarte öffnen (.kml)', 'Duderedi_Auenviertel.kml');
  expect(strFromU8(written)).toBe(fromServer);
  expect(fromServer).toContain('Deckel &amp; Rahmen &lt; 5 cm');
  expect(fromServer.match(/<Placemark>/g)).toHaveLength(61);
  expect(fromServer).not.toMatch(/-de00-/);
});

async function openMap(page: Page, server: StartedServer, login: string) {
  const project = findAuenviertel(server);
  await signIn(page, login);
  await page.goto(`/projects/${project.id}/map`);
  await expect(page.getByText('Mit Koordinaten: 61 von 65')).toBeVisible();
  return project;
}

function findAuenviertel({ store }: StartedServer) {
  return findDemoRecord(store.records.projects, 'name', 'Auenviertel');
}

function cardOf(page: Page, name: string) {
  return page.getByRole('article').filter({ has: page.getByRole('heading', { name, exact: true }) });
}

async function press(place: Pick<Page, 'getByRole'>, name: string): Promise<void> {
  await place.getByRole('button', { name, exact: true }).click();
}

async function downloadFrom(page: Page, button: string, name: string): Promise<Uint8Array> {
  const [download] = await Promise.all([page.waitForEvent('download'), press(page, button)]);
  expect(download.suggestedFilename()).toBe(name);
  return readFile(await download.path());
}
