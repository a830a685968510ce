import type { Page } from '@playwright/test';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { TestClient } from '../server/TestClient.ts';
import { expect, signIn, test } from './road.ts';

test('a crew reports a wrong address and sees who has corrected it, when and why', {
  tag: '@objects',
}, async ({ page, browser, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 1');
  const path = `/projects/${project.id}`;
  const crew = await (await browser.newContext({ baseURL: server.address, locale: 'de-DE' })).newPage();

  await signIn(crew, 'crew1');
  await crew.goto(`${path}/kvz/${kvz.id}?onlineDetails=1`);
  await button(crew, 'Fehler melden').click();
  await crew.getByLabel('Fehlerhaftes Feld').fill('Adresse');
  await crew.getByLabel('Erfasster Wert').fill(kvz.address);
  await crew.getByLabel('Vorgeschlagener Wert').fill('Lindenallee 7');
  await button(crew, 'Fehlerbericht senden').click();
  await expect(crew.getByRole('dialog')).toHaveCount(0);

  await signIn(page, 'office');
  await page.goto(`${path}/reports`);
  const report = page.getByRole('article').filter({ hasText: 'Lindenallee 7' });
  await button(report, 'In Prüfung').click();
  await expect(report.getByText('In Prüfung').first()).toHaveClass(/in_progress/);
  await report.getByRole('link', { name: 'Objekt korrigieren' }).click();

  await button(page, 'Bearbeiten').click();
  await correctAddress(page);
  const colleague = await TestClient.signedIn(server.address, 'office');
  const saved = await colleague.send('PATCH', `${path}/edit/Kvz/${kvz.id}`, {
    version: kvz.version,
    changes: { number: 'KVz 1a' },
    sourceCorrection: false,
  });
  expect(saved.status).toBe(200);
  await button(page, 'Speichern').click();
  await button(page, 'Aktuelle Daten laden').click();
  await expect(page.getByLabel('Nummer')).toHaveValue('KVz 1a');
  await correctAddress(page);
  await button(page, 'Speichern').click();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  expect(kvz).toMatchObject({ number: 'KVz 1a', address: 'Lindenallee 7' });

  await page.goto(`${path}/reports`);
  await report.getByLabel('Grund der Korrektur').fill('Berichtigt');
  await button(report, 'Erledigt').click();
  await expect(report.getByText('Erledigt: Berichtigt')).toBeVisible();

  await crew.goto(`${path}/kvz/${kvz.id}?onlineDetails=1`);
  await expect(crew.getByText('Lindenallee 7').first()).toBeVisible();
  await expect(crew.getByText('Manuell korrigiert')).toBeVisible();
  for (const history of [`kvz/${kvz.id}/history?onlineDetails=1`, 'history']) {
    await crew.goto(`${path}/${history}`);
    const correction = crew.getByRole('listitem').filter({ hasText: 'Stammdaten geändert' }).first();
    await expect(correction).toContainText('Katrin Vogt');
    await button(correction, 'Änderung anzeigen').click();
    await expect(correction).toContainText('Hausnummer vertauscht');
  }
});

async function correctAddress(page: Page) {
  await page.getByLabel('Adresse').fill('Lindenallee 7');
  await page.getByLabel('Fehler in der Quelldokumentation').check();
  await page.getByLabel('Grund der Korrektur').fill('Hausnummer vertauscht');
}

function button(place: Pick<Page, 'getByRole'>, name: string) {
  return place.getByRole('button', { name, exact: true });
}
