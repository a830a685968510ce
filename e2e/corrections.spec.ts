import type { Page, Route } from '@playwright/test';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import type { StartedServer } from '../server/startServer.ts';
import { TestClient } from '../server/TestClient.ts';
import { expect, signIn, test } from './fixtures.ts';

test('a crew reports a wrong address, and sees the correction with its author and reason', {
  tag: '@objects',
}, async ({ page, browser, baseURL, server }) => {
  const { path, project } = findProject(server);
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 1');
  const crew = await (await browser.newContext({ baseURL })).newPage();
  await signIn(crew, 'crew1');
  for (const place of ['Auenviertel', 'KVz-Schränke', 'KVz 1 ', 'Weitere Details (online)']) {
    await crew.getByRole('link', { name: place }).first().click();
  }
  await button(crew, 'Fehler melden').click();
  await crew.getByLabel('Fehlerhaftes Feld').fill('address');
  await crew.getByLabel('Erfasster Wert').fill('Lindenallee 1');
  await crew.getByLabel('Vorgeschlagener Wert').fill('Lindenallee 1a');
  await button(crew, 'Fehlerbericht senden').click();
  await expect(crew.getByRole('dialog')).toHaveCount(0);
  await button(crew, 'Änderungsverlauf').click();
  await expect(crew.getByRole('dialog')).toContainText('Lindenallee 1 → Lindenallee 1a');
  await button(crew, 'Schließen').click();
  const details = crew.getByRole('link', { name: 'Weitere Details (online)' });
  await crew.goBack();
  await details.click();
  await crew.getByRole('link', { name: 'Zurück zur Feldarbeit' }).click();
  await details.click();

  await signIn(page, 'office');
  await page.goto(`${path}?tab=reports`);
  const report = page.getByRole('article').filter({ hasText: 'Lindenallee 1a' });
  await report.getByRole('button', { name: 'In Prüfung' }).click();
  await report.getByRole('link', { name: 'Objekt korrigieren' }).click();
  await button(page, 'Bearbeiten').click();
  await correctAddress(page);
  const colleague = await TestClient.signedIn(server.address, 'office');
  const { number, address, version } = kvz;
  const changes = { number, address, latitude: 52.5, longitude: 13.4 };
  const body = { version, changes, sourceCorrection: false };
  expect((await colleague.send('PATCH', `${path}/edit/Kvz/${kvz.id}`, body)).status).toBe(200);
  await button(page, 'Speichern').click();
  await button(page, 'Aktuelle Daten laden').click();
  await expect(page.getByLabel('Breitengrad')).toHaveValue('52,5');
  await correctAddress(page);
  await button(page, 'Speichern').click();
  await expect(page.getByRole('dialog')).toHaveCount(0);

  await page.goto(`${path}?tab=reports`);
  await report.getByRole('textbox').fill('Schild am Haus gelesen');
  await report.getByRole('button', { name: 'Erledigt' }).click();
  await expect(report.getByText('Erledigt: Schild am Haus gelesen')).toBeVisible();

  await crew.reload();
  await expect(crew.getByTestId('kvz-header-card')).toContainText('Lindenallee 1a');
  await expect(crew.getByText('Manuell korrigiert')).toBeVisible();
  await button(crew, 'Änderungsverlauf').click();
  const correction = crew.getByRole('listitem').filter({ hasText: /Katrin Vogt.*Falsch im Plan/ });
  await correction.getByRole('button', { name: 'Änderung anzeigen' }).click();
  await expect(correction).toContainText(/Stammdaten geändert.*Lindenallee 1 → Lindenallee 1a/);
  await expect(crew.getByText('Schild am Haus gelesen')).toBeVisible();
  await crew.getByRole('link', { name: 'Vollständiger Verlauf' }).click();
  const logged = crew.getByRole('listitem').filter({ hasText: 'Stammdaten geändert' }).first();
  await logged.getByRole('button', { name: 'Änderung anzeigen' }).click();
  await expect(logged).toContainText(/Katrin Vogt.*Falsch im Plan/);
});

test('ducts can only be added if the bundle is unchanged since the preview, and can’t be removed', {
  tag: '@objects',
}, async ({ page, server }) => {
  const { path, project } = findProject(server);
  const bundle = findDemoRecord(project.bundles, 'designation', 'MRV 12 Wiesenweg');
  const colleague = await TestClient.signedIn(server.address, 'office');
  await signIn(page, 'office');
  await page.goto(`${path}/bundles/${bundle.id}`);

  await openTechnical(page);
  await addTwoDucts(page);
  await button(page, 'Änderungen prüfen').click();
  await expect(page.getByText('12 → 14')).toBeVisible();
  const { designation, version } = bundle;
  const renamed = await colleague.send('PATCH', `${path}/edit/MicroductBundle/${bundle.id}`, {
    version,
    changes: { designation, note: 'Rohr 12 ersetzt' },
    sourceCorrection: false,
  });
  expect(renamed.status).toBe(200);
  await button(page, 'Änderungen bestätigen').click();
  await expect(page.getByRole('alert')).toContainText('inzwischen geändert');
  expect(bundle.ducts).toHaveLength(12);

  await button(page, 'Aktuelle Daten laden').click();
  await addTwoDucts(page);
  await button(page, 'Änderungen prüfen').click();
  await button(page, 'Änderungen bestätigen').click();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(page.getByText('14 × 7 mm')).toBeVisible();
  expect(bundle.ducts.slice(12)).toMatchObject([{ identifier: 'Ring 13' }, { identifier: 'Ring 14' }]);

  await openTechnical(page);
  await page.getByLabel('Rohranzahl').fill('13');
  await page.getByLabel('Grund der Korrektur').fill('Ein Rohr zu viel');
  await button(page, 'Änderungen prüfen').click();
  await expect(page.getByRole('alert')).toContainText('Verringerung');
  await expect(button(page, 'Änderungen bestätigen')).toBeDisabled();
});

test('a note that is corrected while its first version is still being saved ends up corrected', {
  tag: '@editing',
}, async ({ page, server }) => {
  const { path, project } = findProject(server);
  const pop = findDemoRecord(project.pops, 'designation', 'PoP Aue');
  let release = () => {};
  const isReleased = new Promise<void>((resolve) => {
    release = resolve;
  });
  async function holdAnswer(route: Route) {
    if (route.request().method() !== 'PATCH') return route.fallback();
    const response = await route.fetch();
    await isReleased;
    await route.fulfill({ response });
  }
  async function save(note: string) {
    await page.getByRole('button', { name: 'Bearbeiten' }).click();
    await page.getByLabel('Anmerkung').fill(note);
    await button(page, 'Speichern').click();
  }
  await signIn(page, 'office');
  await page.goto(`${path}/pops/${pop.id}`);
  await page.getByRole('link', { name: /^Parameter/ }).click();
  await page.route('**/edit/Pop/*', holdAnswer);
  await save('Schlüsel im Tresor');
  await expect.poll(() => pop.note).toBe('Schlüsel im Tresor');
  await page.goBack();
  await button(page, 'Verlassen').click();
  await page.getByRole('link', { name: /^Parameter/ }).click();
  await save('Schlüssel im Tresor');
  release();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(page.getByText('Schlüssel im Tresor')).toBeVisible();
  expect(pop.note).toBe('Schlüssel im Tresor');
});

async function correctAddress(page: Page) {
  await page.getByLabel('Adresse').fill('Lindenallee 1a');
  await page.getByLabel('Fehler in der Quelldokumentation').check();
  await page.getByLabel('Grund der Korrektur').fill('Falsch im Plan');
}

async function openTechnical(page: Page) {
  // Only finds the bundle's own button, since the edit buttons of its ducts are in a collapsed section.
  await page.getByRole('button', { name: 'Bearbeiten' }).click();
  await button(page, 'Technische Daten korrigieren').click();
}

async function addTwoDucts(page: Page) {
  await page.getByLabel('Rohranzahl').fill('14');
  for (const duct of [13, 14]) {
    const marking = page.getByRole('group', { name: `Zusatzrohr ${duct}` });
    await marking.getByRole('combobox').selectOption('Rot');
    await marking.getByRole('textbox').fill(`Ring ${duct}`);
  }
  await page.getByLabel('Grund der Korrektur').fill('Zwei Rohre nachgelegt');
}

function button(page: Page, name: string) {
  return page.getByRole('button', { name, exact: true });
}

function findProject({ store }: StartedServer) {
  const project = findDemoRecord(store.records.projects, 'name', 'Auenviertel');
  return { project, path: `/projects/${project.id}` };
}
