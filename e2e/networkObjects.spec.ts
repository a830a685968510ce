import type { Locator, Page } from '@playwright/test';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import type { StartedServer } from '../server/startServer.ts';
import { TestClient } from '../server/TestClient.ts';
import { expect, signIn, test } from './fixtures.ts';

test('the office adds a manhole, its closure, and a bundle of ducts through the manhole and a cabinet, once each', {
  tag: '@objects',
}, async ({ page, server }) => {
  await page.setViewportSize({ width: 1440, height: 900 });
  await signIn(page, 'office');
  const { project, path } = findSite(server);
  await page.goto(`${path}/schachts`);
  await page.getByRole('link', { name: 'Schacht anlegen' }).click();
  await page.getByLabel('Schachtnummer').fill('S90');
  await page.getByLabel('Adresse').fill('Mühlenweg 3');
  await page.getByLabel('Breitengrad').fill('52,5');
  await press(page, 'Speichern');
  await expect(page.getByRole('alert')).toHaveText('Breitengrad und Längengrad nur zusammen angeben.');
  await page.getByLabel('Längengrad').fill('13,4');
  // The answers to the requests that create objects get lost. The client must find each object instead of creating
  // it again.
  server.testControls.injectFault({ method: 'POST', path: '/schachts$', what: { type: 'LOSE_ANSWER' } });
  await press(page, 'Speichern');
  await expect(page.getByRole('heading', { name: 'S90 · Mühlenweg 3' })).toBeVisible();

  await press(page, 'Muffe hinzufügen');
  await page.getByLabel('Muffenbezeichnung').fill('M90');
  server.testControls.injectFault({ method: 'POST', path: '/muffen$', what: { type: 'LOSE_ANSWER' } });
  await page.locator('form').getByRole('button', { name: 'Muffe hinzufügen' }).click();
  const schacht = findDemoRecord(project.schachts, 'number', 'S90');
  await page.waitForURL(/\/muffen\//);
  expect(page.url()).toContain(findDemoRecord(project.muffen, 'designation', 'M90').id);
  expect([...project.muffen.values()].filter(({ schachtId }) => schachtId === schacht.id)).toHaveLength(1);

  await page.goto(`${path}/bundles`);
  await press(page, 'Mikrorohrverband anlegen');
  await page.getByLabel('Bezeichnung').fill('MRV 90');
  await page.getByLabel('Rohranzahl').fill('14');
  for (const duct of [13, 14]) {
    const marking = page.getByRole('group', { name: `Mikrorohr ${duct}` });
    await marking.getByRole('textbox').fill(`Ring ${duct}`);
  }
  server.testControls.injectFault({ method: 'POST', path: '/bundles$', what: { type: 'LOSE_ANSWER' } });
  await press(page, 'Speichern');
  await page.getByRole('link', { name: 'MRV 90 · 14 × 7 mm' }).click();

  for (const [type, name] of [
    ['Schacht', 'S90'],
    ['KVz', 'KVz 12'],
  ] as const) {
    await press(page, 'Verlauf ergänzen');
    await page.getByLabel('Bauwerkstyp').selectOption(type);
    await page.getByRole('button', { name: `${type} suchen` }).click();
    await page.getByRole('searchbox').fill(name);
    const choice = page.getByRole('combobox', { name: type, exact: true });
    const option = choice.getByRole('option', { name: new RegExp(`^${name} `) });
    await expect(option).toHaveCount(1);
    await choice.selectOption({ label: (await option.textContent()) ?? '' });
    await page.getByRole('main').locator('.panel').getByRole('button', { name: 'Verlauf ergänzen' }).click();
    await expect(page.getByRole('link', { name, exact: true })).toBeVisible();
  }
  const bundles = [...project.bundles.values()].filter(({ designation }) => designation === 'MRV 90');
  expect(bundles).toMatchObject([{ ducts: { length: 14 }, locations: [{ objectId: schacht.id }, {}] }]);
  await page.getByRole('button', { name: 'Löschen · KVz 12' }).click();
  await expect(page.getByRole('link', { name: 'KVz 12', exact: true })).toHaveCount(0);
});

test('a GPS position can be saved over a colleague’s newer one after a second confirmation', {
  tag: '@objects',
}, async ({ page, context, server }) => {
  await context.grantPermissions(['geolocation']);
  await context.setGeolocation({ latitude: 52.51, longitude: 13.41, accuracy: 6 });
  await signIn(page, 'crew1');
  const { project, path } = findSite(server);
  const schacht = findDemoRecord(project.schachts, 'number', 'S2');
  await page.goto(`${path}/schachts/${schacht.id}`);
  await press(page, 'Mit meinem GPS präzisieren');
  const dialog = page.getByRole('dialog');
  await expect(dialog).toContainText('S2: Breite 52.510000, Länge 13.410000 (Genauigkeit ±6 m)');

  const colleague = await TestClient.signedIn(server.address, 'office');
  const place = { latitude: 48, longitude: 11, source: 'MANUAL', version: schacht.version };
  const { status } = await colleague.send('PATCH', `${path}/map/coordinates/Schacht/${schacht.id}`, place);
  expect(status).toBe(200);
  await press(page, 'Bestätigen');
  await expect(dialog.getByRole('alert')).toContainText('inzwischen geändert');
  expect(schacht.latitude).toBe(48);
  await press(page, 'Bestätigen');
  await expect(page.getByText('GPS-Koordinaten gespeichert.')).toBeVisible();
  expect(schacht).toMatchObject({ latitude: 52.51, longitude: 13.41 });
});

test('a closure’s page shows the same warnings as its list until their cause is fixed', {
  tag: '@objects',
}, async ({ page, server }) => {
  await page.setViewportSize({ width: 1440, height: 900 });
  await signIn(page, 'office');
  const { project, path } = findSite(server);
  const warnings = ['Kabelmarkierungen unvollständig', 'Die physische KVz-Abhängigkeit ist nicht belegt.'];
  await page.goto(`${path}/muffen?attention=true`);
  const row = page.getByRole('row').filter({ hasText: 'S1 · M1' });
  await expect(row).toContainText(warnings.join(' · '));
  await row.getByRole('link').click();
  const head = page.getByTestId('muffe-header-card');
  await expect(head.locator('.issue')).toHaveText(warnings);

  const faulty = findDemoRecord(project.cables, 'cableDesignation', 'Altkabel 7');
  await page.getByRole('link', { name: /Richtungen/ }).click();
  await page.locator(`a[href$="/cables/${faulty.id}"]`).click();
  const faultyEnd = faulty.ends.findIndex(({ markerIssue }) => markerIssue !== null);
  const end = page.locator('form').filter({ hasText: 'Fehler der Markierung' }).nth(faultyEnd);
  await end.getByLabel(/^Fehler der Markierung/).fill('');
  await press(end, 'Speichern');
  await expect.poll(() => faulty.ends[faultyEnd]?.markerIssue).toBeNull();
  // While the request is in flight, leaving the page would need a confirmation.
  await expect(end.getByRole('button', { name: 'Speichern' })).not.toHaveAttribute('aria-busy', 'true');
  await page.goBack();
  await expect(page.getByRole('heading', { name: /^Kabelverbindungen/ })).toBeVisible();
  await page.goBack();
  await expect(head.locator('.issue')).toHaveText(warnings.slice(1));
});

test('paging through a long list keeps unsaved input above it, and Back restores its page and search', {
  tag: '@objects',
}, async ({ page, server }) => {
  await signIn(page, 'office');
  const { project, path } = findSite(server);
  const bundle = findDemoRecord(project.bundles, 'designation', 'MRV 14 Aue');
  for (let number = 1; number <= 60; number++) {
    const id = crypto.randomUUID();
    project.bundles.set(id, { ...bundle, id, designation: `${number % 2 ? 'Ring' : 'Strang'} ${number}` });
  }
  await page.goto(`${path}/bundles`);
  await press(page, 'Mikrorohrverband anlegen');
  const designation = page.getByLabel('Bezeichnung');
  await designation.fill('Ring 61');
  await press(page, 'Weiter');
  await expect(page.getByText('Seite 2')).toBeVisible();
  await page.getByRole('main').getByRole('searchbox').fill('Ring');
  await expect(page.getByText('Seite 1')).toBeVisible();
  await press(page, 'Weiter');
  await expect(designation).toHaveValue('Ring 61');
  const found = page.getByRole('link', { name: /^Ring \d+ / });
  await expect(found).toHaveCount(5);
  await designation.fill('');

  await found.last().click();
  await page.waitForURL(/\/bundles\/./);
  await page.goBack();
  await expect(found).toHaveCount(5);
  await expect(page.getByRole('main').getByRole('searchbox')).toHaveValue('Ring');
});

test('an employee can’t create manholes or closures, and the forms keep the refused input', {
  tag: '@objects',
}, async ({ page, server }) => {
  await signIn(page, 'crew1');
  const { project, path } = findSite(server);
  const schacht = findDemoRecord(project.schachts, 'number', 'S1');
  const bundle = findDemoRecord(project.bundles, 'designation', 'MRV 14 Aue');
  await page.goto(`${path}/schachts`);
  await page.getByRole('link', { name: 'Schacht anlegen' }).click();
  await page.getByLabel('Schachtnummer').fill('S91');
  await page.getByLabel('Adresse').fill('Am Markt 2');
  await press(page, 'Speichern');
  await expect(page.getByRole('alert')).toHaveText(/keine Berechtigung/);
  await expect(page.getByLabel('Schachtnummer')).toHaveValue('S91');
  await page.goto(`${path}/schachts/${schacht.id}`);
  await press(page, 'Muffe hinzufügen');
  await page.getByLabel('Muffenbezeichnung').fill('M91');
  await page.locator('form').getByRole('button', { name: 'Muffe hinzufügen' }).click();
  await expect(page.getByRole('alert')).toHaveText(/keine Berechtigung/);
  await expect(page.getByLabel('Muffenbezeichnung')).toHaveValue('M91');

  await page.goto(`${path}/bundles/${bundle.id}`);
  await expect(page.getByRole('link', { name: 'S1', exact: true })).toBeVisible();
  await expect(page.getByRole('button', { name: /Verlauf ergänzen|Löschen/ })).toHaveCount(0);
  await page.goto(`${path}/bundles`);
  await expect(page.getByRole('link', { name: /^MRV 14 Aue/ })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Mikrorohrverband anlegen' })).toHaveCount(0);

  const crew = await TestClient.signedIn(server.address, 'crew1');
  const location = { type: 'KVZ', id: findDemoRecord(project.kvz, 'number', 'KVz 2').id };
  const { version } = bundle;
  for (const [method, below, body] of [
    ['POST', '/schachts', { number: 'S91', address: 'Am Markt 2' }],
    ['POST', `/schachts/${schacht.id}/muffen`, { designation: 'M91' }],
    ['POST', '/bundles', { designation: 'MRV 91', ductCount: 2, diameter: 7 }],
    ['POST', `/bundles/${bundle.id}/locations`, { version, location }],
    ['DELETE', `/bundles/${bundle.id}/locations/${bundle.locations[0]?.id}`, { version }],
  ] as const) {
    const answer = await crew.send(method, path + below, body);
    expect([answer.status, answer.body.code], `${method} ${below}`).toEqual([403, 'FORBIDDEN']);
  }
});

function press(page: Page | Locator, name: string) {
  return page.getByRole('button', { name, exact: true }).first().click();
}

function findSite({ store }: StartedServer) {
  const project = findDemoRecord(store.records.projects, 'name', 'Auenviertel');
  return { project, path: `/projects/${project.id}` };
}
