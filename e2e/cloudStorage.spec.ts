import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import readExcelFile from 'read-excel-file/node';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import type { StartedServer } from '../server/startServer.ts';
import { expect, signIn, test } from './fixtures.ts';

test('a report can be uploaded once the cloud is set up, despite a colleague’s concurrent change of the settings', {
  tag: '@admin',
}, async ({ page, browser, server }) => {
  const { cloud } = companyOf(server);
  cloud.settings = { ...cloud.settings, enabled: false };
  await signIn(page, 'office');
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const reportAddress = `/projects/${project.id}/period-report`;
  await page.goto(reportAddress);
  await press(page, 'In die Cloud hochladen');
  await page.locator('main').getByRole('link', { name: 'Cloud-Speicher' }).click();

  const outcome = page.locator('.cloud-outcome');
  await page.getByLabel('Cloud-Upload für dieses Unternehmen').check();
  await page.getByLabel('Passwort').fill('wrong');
  await press(page, 'Speichern');
  await expect(outcome).toContainText('gespeichert');
  await press(page, 'Verbindung prüfen');
  await expect(outcome).toContainText('Der Anbieter hat die Zugangsdaten abgelehnt.');
  await expect(outcome).toBeInViewport({ ratio: 1 });

  await page.getByLabel('Passwort').fill('the right one');
  const colleague = await browser.newPage({ baseURL: server.address });
  await signIn(colleague, 'office2');
  await colleague.goto('/cloud-storage');
  await colleague.getByLabel('Stammordner des Unternehmens').fill('Musterbau: Archiv');
  await press(colleague, 'Speichern');
  await expect(colleague.locator('.cloud-outcome')).toContainText('gespeichert');
  await colleague.close();

  await press(page, 'Speichern');
  await expect(outcome).toContainText('Die Daten wurden inzwischen geändert.');
  await press(page, 'Aktuelle Daten laden');
  await expect(page.getByLabel('Stammordner des Unternehmens')).toHaveValue('Musterbau: Archiv');
  await press(page, 'Speichern');
  await expect(outcome).toContainText('gespeichert');

  await page.goto(reportAddress);
  const uploads = cloud.jobs.length;
  server.testControls.injectFault({ path: '/cloud-upload$', what: { type: 'LOSE_ANSWER' } });
  await press(page, 'In die Cloud hochladen');
  await expect(page.getByText('Bericht in Cloud gespeichert: Musterbau_ Archiv/')).toBeVisible();
  expect(cloud.jobs).toHaveLength(uploads + 1);
  const downloading = page.waitForEvent('download');
  await press(page, 'Excel herunterladen');
  const downloaded = await readFile(await (await downloading).path());
  const uploaded = readUploaded(server, cloud.jobs.at(-1)?.remotePath);
  expect(uploaded).toBeDefined();
  expect(await readExcelFile(uploaded ?? downloaded)).toEqual(await readExcelFile(downloaded));
});

test('with two backups kept, the third one removes the first', { tag: '@admin' }, async ({
  page,
  server,
}) => {
  await signIn(page, 'office');
  await page.goto('/cloud-storage');
  await page.getByLabel('Anzahl aufzubewahrender Backups').fill('2');
  await press(page, 'Speichern');
  const outcome = page.locator('.cloud-outcome');
  await expect(outcome).toContainText('Einstellungen');

  const paths: string[] = [];
  for (const _ of ['first', 'second', 'third']) {
    await press(page, 'Backup jetzt erstellen');
    await expect(page.locator('.cloud-jobs > li')).toHaveCount(6 + paths.length);
    paths.push((await page.locator('.cloud-jobs .cloud-path').first().textContent()) ?? '');
    await expect(outcome).toContainText(paths.at(-1) ?? '');
  }
  const first = page.getByRole('listitem').filter({ hasText: paths[0] });
  await expect(first).toContainText('Nach Rotation entfernt');
  expect(paths.map((path) => readUploaded(server, path) !== undefined)).toEqual([false, true, true]);
});

test('a failed upload can be retried by keyboard, and the focus moves on to the log', {
  tag: '@admin',
}, async ({ page }) => {
  await signIn(page, 'office');
  await page.goto('/cloud-storage');
  await page.getByRole('button', { name: 'Erneut versuchen' }).press('Enter');
  await expect(page.locator('.cloud-outcome')).toContainText(/^Hochgeladen: .+\.zip$/);
  await expect(page.locator('.cloud-outcome')).toBeInViewport({ ratio: 1 });
  await expect(page.locator('.cloud-log')).toBeFocused();
});

async function press(page: Page, name: string) {
  await page.getByRole('button', { name }).click();
}

function readUploaded(server: StartedServer, remotePath = '') {
  return server.store.cloudFiles.read(companyOf(server).id, remotePath);
}

function companyOf(server: StartedServer) {
  const { users, companies } = server.store.records;
  const company = companies.get(findDemoRecord(users, 'login', 'office').companyId);
  if (!company) throw new Error('The demo company is missing');
  return company;
}
