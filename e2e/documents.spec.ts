import type { Locator, Page, Route } from '@playwright/test';
import { lockPdf } from '../server/documents/lockPdf.ts';
import { writePdf } from '../server/documents/writePdf.ts';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import type { StartedServer } from '../server/startServer.ts';
import { TestClient } from '../server/TestClient.ts';
import { loseSession, signInAgain } from './changeUser.ts';
import { expect, signIn, test } from './fixtures.ts';

const plan = writePdf([1, 2, 3, 4].map((sheet) => drawSheet(`Blatt ${sheet}`)));
const inDocuments = { tag: '@documents' };

test(
  'a new document version is stored once despite a lost answer, and regions stay with the old version',
  inDocuments,
  async ({ page, server }) => {
    const { path, project, document } = findPlan(server);
    const count = project.documents.size;
    await signIn(page, 'office');
    await page.goto(`${path}/${document.id}?page=4`);
    await expect(regionRows(page)).toHaveCount(4);

    server.testControls.injectFault({
      method: 'POST',
      path: '/documents/upload$',
      what: { type: 'LOSE_ANSWER' },
    });
    await button(page, 'Neue PDF-Version hochladen').click();
    await choosePdf(page, plan);
    await page.getByLabel('Version', { exact: true }).fill('v3');
    await upload(page);
    await page.getByRole('link', { name: 'Dokument öffnen · Faserkonzept Auenviertel v3' }).click();
    await expect(page.getByText('v3 · Hochgeladen · Aktuelle Version')).toBeVisible();
    expect(project.documents.size).toBe(count + 1);

    for (const _ of [2, 3, 4]) await turn(page, 'Weiter');
    await expect(page.getByRole('img', { name: 'PDF-Seite 4' })).toBeVisible();
    await expect(regionRows(page)).toHaveCount(0);
    await page.getByRole('tab', { name: 'Versionen vergleichen' }).click();
    await page.getByRole('link', { name: /· v2/ }).click();
    await expect(page.getByText('v2 · Ersetzt · Frühere Version')).toBeVisible();
    await page.goto(`${path}/${document.id}?page=4`);
    await expect(regionRows(page)).toHaveCount(4);
  },
);

test(
  'a description that is added while the same file is already being uploaded is stored, even if its request gets lost',
  inDocuments,
  async ({ page, server }) => {
    const { path, project } = findPlan(server);
    const listDescriptions = () =>
      [...project.documents.values()]
        .filter(({ title }) => title === 'Trassenplan Süd')
        .map(({ description }) => description);
    const held: Route[] = [];
    await page.route('**/documents/upload', (route) => void held.push(route));
    await signIn(page, 'office');
    await page.goto(path);
    // The browser's history then contains another screen of the app, to which the user can leave.
    await page.getByRole('link', { name: 'Startseite' }).click();
    await page.goBack();
    async function uploadWith(description: string) {
      await button(page, 'PDF hochladen').click();
      await choosePdf(page, plan);
      await page.getByLabel('Titel').fill('Trassenplan Süd');
      await page.getByLabel('Version', { exact: true }).fill('1');
      await page.getByLabel('Beschreibung').fill(description);
      await upload(page);
    }
    await uploadWith('');
    await expect.poll(() => held).toHaveLength(1);
    await page.goForward();
    await button(page, 'Verlassen').click();
    await page.goBack();
    await uploadWith('Stand nach der Begehung');
    await expect.poll(() => held).toHaveLength(2);

    await held[0]?.continue();
    await expect.poll(listDescriptions).toEqual([null]);
    await held[1]?.abort();
    // On a busy machine, the request has lasted so long that it may have arrived.
    await expect(page.getByText(/^(Nicht gespeichert|Der Server hat noch nichts bestätigt)/)).toBeVisible();
    await page.unroute('**/documents/upload');
    await button(page, 'Erneut versuchen').click();
    await expect(page.getByRole('link', { name: 'Dokument öffnen · Trassenplan Süd 1' })).toBeVisible();
    expect(listDescriptions()).toEqual([null, 'Stand nach der Begehung']);
  },
);

test(
  'an identical file is marked as such, while locked, damaged and non-PDF files are refused with the reason',
  inDocuments,
  async ({ page, server }) => {
    const { path, project } = findPlan(server);
    const count = project.documents.size;
    await signIn(page, 'office');
    await page.goto(path);
    await button(page, 'PDF hochladen').click();
    await page.getByLabel('Titel').fill('Trassenplan Süd');
    await page.getByLabel('Version', { exact: true }).fill('1');
    for (const [file, refusal] of [
      [lockPdf(plan), 'Passwortgeschützte PDF-Dateien werden nicht unterstützt.'],
      [plan.subarray(0, 400), 'Die PDF-Datei ist beschädigt und kann nicht geöffnet werden.'],
      [Buffer.from('Nur ein Text'), 'Die Datei ist keine gültige PDF-Datei.'],
    ] as const) {
      await choosePdf(page, file);
      await upload(page);
      await expect(page.getByRole('alert')).toHaveText(refusal);
    }
    expect(project.documents.size).toBe(count);

    await choosePdf(page, plan);
    await upload(page);
    await expect(page.getByRole('link', { name: 'Dokument öffnen · Trassenplan Süd 1' })).toBeVisible();
    await expect(page.getByText('Dateiinhalt identisch')).toHaveCount(0);
    await button(page, 'PDF hochladen').click();
    await page.getByLabel('Titel').fill('Trassenplan Süd');
    await page.getByLabel('Version', { exact: true }).fill('2');
    await choosePdf(page, plan);
    await upload(page);
    await expect(page.getByText('Dateiinhalt identisch')).toBeVisible();
    expect(project.documents.size).toBe(count + 2);
  },
);

test(
  'input for a region survives an expired session and redrawing, and is only discarded after a confirmation',
  inDocuments,
  async ({ page, server }) => {
    const { path, project, document } = findPlan(server);
    const region = [...project.regions.values()].find(({ note }) => note === 'Faserzahl aus der Legende');
    await signIn(page, 'office');
    await page.goto(`${path}/${document.id}?page=4`);
    await regionRows(page).filter({ hasText: 'Faserzahl' }).click();
    const note = page.getByLabel('Beschreibung');
    await note.fill('96 Fasern laut Legende');

    await loseSession({ server }, page, 'office');
    await signInAgain(page, 'office');
    await regionRows(page).filter({ hasText: 'Faserzahl' }).click();
    await expect(note).toHaveValue('96 Fasern laut Legende');
    await expect(page.getByRole('dialog')).toHaveCount(0);

    await button(page, 'Bereich neu zeichnen').click();
    await page.getByRole('status').getByRole('button', { name: 'Abbrechen' }).click();
    await expect(note).toHaveValue('96 Fasern laut Legende');

    await button(page, 'Bereich neu zeichnen').click();
    await turn(page, 'Weiter');
    await drawOn(page, 5);
    await expect(note).toBeHidden();
    await expect(page.getByRole('alert')).toHaveText(/außerhalb der PDF-Seite/);
    await turn(page, 'Zurück');
    await drawOn(page, 4);
    await expect(note).toHaveValue('96 Fasern laut Legende');

    await regionRows(page).filter({ hasText: 'Tube' }).first().click();
    await button(page, 'Weiter bearbeiten').click();
    await button(page, 'Speichern').click();
    await expect(note).toHaveCount(0);
    await expect(regionRows(page).filter({ hasText: '96 Fasern laut Legende' })).toBeVisible();
    expect(region).toMatchObject({ pageNumber: 4, note: '96 Fasern laut Legende', version: 1 });
    expect(region?.x).toBeCloseTo(0.2, 1);
    expect(region?.width).toBeCloseTo(0.4, 1);

    await regionRows(page).filter({ hasText: '96 Fasern' }).click();
    await button(page, 'Löschen').click();
    await button(page, 'Bestätigen').click();
    await expect(regionRows(page)).toHaveCount(3);
    await expect(page).toHaveURL(/page=4$/);
    await expect(page.getByRole('alert')).toHaveCount(0);
  },
);

test(
  'an employee can view pages, versions and history of a document until it is archived, but nothing else',
  inDocuments,
  async ({ page, server }) => {
    const { path, document } = findPlan(server);
    await signIn(page, 'crew1');
    await page.goto(path);
    await page.getByRole('link', { name: 'Faserkonzept Auenviertel · v2' }).click();
    await expect(page.getByRole('tab')).toHaveText([
      'PDF ansehen',
      'Versionen vergleichen',
      'Dokumentverlauf',
    ]);
    await page.goto(`${path}/${document.id}?page=4`);
    await regionRows(page).first().click();
    await expect(page.locator('.pdf-region[aria-current]')).toBeVisible();
    await expect(button(page, 'Bereich auswählen')).toHaveCount(0);
    await expect(page.getByLabel('Beschreibung')).toHaveCount(0);
    await page.goto(`${path}/${document.id}?tab=topology`);
    await expect(page.getByRole('tab')).toHaveCount(3);
    await expect(page.getByRole('tab', { selected: true })).toHaveCount(0);

    const crew = await TestClient.signedIn(server.address, 'crew1');
    const own = `${path}/${document.id}`;
    for (const [method, to] of [
      ['POST', `${path}/upload`],
      ['PATCH', own],
      ['DELETE', own],
      ['PUT', `${own}/primary`],
      ['POST', `${own}/regions`],
      ['GET', `${own}/analyses`],
      ['GET', `${own}/import-draft`],
      ['GET', `${own}/import-applications`],
    ] as const) {
      const { status } = await crew.send(method, to, method === 'GET' ? undefined : {});
      expect(`${method} ${to}: ${status}`).toBe(`${method} ${to}: 403`);
    }

    const office = await TestClient.signedIn(server.address, 'office');
    await office.send('DELETE', own, { version: document.version });
    await page.reload();
    await expect(page.getByRole('alert')).toContainText('Dieses Dokument wurde archiviert');
  },
);

function findPlan({ store }: StartedServer) {
  const project = findDemoRecord(store.records.projects, 'name', 'Auenviertel');
  const document = findDemoRecord(project.documents, 'documentVersion', 'v2');
  return { project, document, path: `/projects/${project.id}/documents` };
}

function drawSheet(text: string) {
  return { width: 595, height: 842, lines: [{ text, x: 50, y: 70 }] };
}

function regionRows(page: Page): Locator {
  return page.locator('.region-rows button');
}

function button(page: Page, name: string): Locator {
  return page.getByRole('button', { name, exact: true });
}

async function turn(page: Page, direction: 'Weiter' | 'Zurück'): Promise<void> {
  const viewer = page.getByRole('region', { name: 'PDF ansehen' });
  await viewer.getByRole('button', { name: direction }).click();
}

async function choosePdf(page: Page, buffer: Buffer): Promise<void> {
  await page.getByLabel('PDF-Datei').setInputFiles({ name: 'Plan.pdf', mimeType: 'application/pdf', buffer });
}

async function upload(page: Page): Promise<void> {
  await page.getByRole('dialog').getByRole('button', { name: 'PDF hochladen' }).click();
}

/** Draws a rectangle from 20 % to 60 % of the page's width. */
async function drawOn(page: Page, pageNumber: number): Promise<void> {
  const sheet = page.getByRole('img', { name: `PDF-Seite ${pageNumber}`, exact: true });
  await expect(page.locator('.pdf-viewer [role="status"]')).toHaveCount(0);
  const { x, y, width } = (await sheet.boundingBox()) ?? { x: 0, y: 0, width: 0 };
  await page.mouse.move(x + width * 0.2, y + 40);
  await page.mouse.down();
  await page.mouse.move(x + width * 0.6, y + 90, { steps: 4 });
  await page.mouse.up();
}
