import type { Page } from '@playwright/test';
import { expect, signIn, test } from './fixtures.ts';
import { fillAddress } from './screens.ts';

const record = '00000000-0000-4000-8000-000000000000';

// Addresses that begin with a dot are relative to a project. The second table is for the office only.
const everybody = `
/tasks → Meine Aufgaben
/projects → Projekte
/materials → Materialbestand
/more → Mehr
/settings → Einstellungen
/browse/kvz → Duderedi Zuziv
/offline?screen=packages → Offline-Speicher
. → Projekt
./kvz → KVz-Schränke
./work.title → Fortschritt / Restarbeiten
./topology → Topologie (CAD)
./map → Projektkarte
./kvz/${record} → KVz-Schrank
./kvz/${record}/photos → Fotos
./muffen/${record}/works → Richtungen / Kabel
./pops/${record} → PoP / MFG
./pops/${record}/evs/${record} → EVS-Feld
./cables/${record} → Kabel
./splices/${record} → Spleißaufgabe
./schachts/${record} → Schacht
./bundles/${record} → Rohrverband
./kvz/new → KVz anlegen
`;
const office = `
/cloud-storage → Cloud-Speicher
/projects/import → Excel-Import
/projects/import/${record} → Excel-Import
/projects/new → Neues Projekt
/admin → Verwaltung
/admin/pdf → Verwaltung
/admin/trash → Papierkorb
/users → Benutzer
./period-report → Arbeitsbericht nach Zeitraum
./module/aufmass → Aufmaß
./manage → Projektverwaltung
./documents/${record} → Dokumente
./network-planning → Planung
./network-planning/objects → Planung
./network-planning/kvz/new → Planung
./splice-planning/kvz → Planung
`;

test('every office address opens directly and by Back', { tag: '@app' }, async ({ page, server }) => {
  test.setTimeout(180_000);
  await signIn(page, 'office');
  await openAll(page, readAddresses(everybody + office, firstProject(server.store.records.projects)));
});

test('every crew address opens, while office addresses redirect or show an error', { tag: '@app' }, async ({
  page,
  server,
}) => {
  test.setTimeout(180_000);
  await signIn(page, 'crew1');
  await openAll(page, readAddresses(everybody, firstProject(server.store.records.projects)));

  for (const [path, place] of [
    ['/cloud-storage', '/home'],
    ['/projects/import', '/projects'],
    ['/projects/new', '/projects'],
  ] as const) {
    await page.goto(path);
    await page.waitForURL(`**${place}`);
  }
  await page.goto('/users');
  await expect(page.getByText('Diese Seite wurde nicht gefunden.')).toBeVisible();
  await page.goto('/admin');
  await expect(page.getByRole('alert')).toBeVisible();
});

test('addresses tolerate a trailing slash, redirect where there is no screen, and report unknown pages', {
  tag: '@app',
}, async ({ page }) => {
  await signIn(page, 'crew1');
  await page.goto('/projects/');
  await expect(page.getByRole('heading', { name: 'Ihre Projekte' })).toBeVisible();
  for (const path of ['/', '/offline', '/offline/', '/login']) {
    await page.goto(path);
    await page.waitForURL('**/home');
  }
  await page.goto('/nowhere');
  await expect(page.getByText('Diese Seite wurde nicht gefunden.')).toBeVisible();
});

test('a link that was cut off opens its page without the last value, or reports an unknown page', {
  tag: '@app',
}, async ({ page, server }) => {
  await signIn(page, 'office');
  for (const [address, text] of [
    ['/projects/Birkenpark/documents/C?tab=topology&edge=', 'Kabelabschluss'],
    ['./documents/v2?page=4&region=', 'Faserzahl aus der Legende'],
    ['./pops/Aue/splice-plan?plan=', 'HK 1 Bahnhofstraße'],
    ['./network-planning/muffen/M1', 'Diese Seite wurde nicht gefunden.'],
  ] as const) {
    await page.goto(fillAddress({ address }, server.store.records));
    await expect.soft(page.getByRole('main').getByText(text).first(), address).toBeVisible();
  }
});

test('Back leads to the parent page if a page was opened by a link', { tag: '@app' }, async ({ page }) => {
  await signIn(page, 'crew1');
  const link = await page.context().newPage();
  await link.goto('/projects/P/kvz/K/photos');
  await link.getByTestId('nav-back-btn').click();
  await link.waitForURL('**/projects/P/kvz/K');
});

test('each screen names its tab in the active language, and is announced when it opens', {
  tag: '@app',
}, async ({ page }) => {
  const announced = page.locator('.v339 > [aria-live]');
  await signIn(page, 'crew1');
  await expect(page).toHaveTitle('Start – Duderedi Zuziv');
  await page.getByRole('link', { name: 'Auenviertel' }).first().click();
  await expect(page).toHaveTitle('Auenviertel – Projekt – Duderedi Zuziv');
  await expect(announced).toHaveText('Projekt');
  await page.getByRole('link', { name: 'KVz-Schränke' }).click();
  await page
    .getByRole('main')
    .getByRole('link', { name: /^KVz 1\b/ })
    .first()
    .click();
  await expect(page).toHaveTitle('KVz 1 – KVz-Schrank – Duderedi Zuziv');
  await expect(announced).toHaveText('KVz-Schrank');
  await page.goBack();
  await expect(page).toHaveTitle('Auenviertel – KVz-Schränke – Duderedi Zuziv');

  await page.goto('/settings');
  await page.getByLabel('Sprache').selectOption('ru');
  await expect(page).toHaveTitle('Настройки – Duderedi Zuziv');
  await page.getByRole('button', { name: 'Выйти' }).click();
  await expect(page).toHaveTitle('Duderedi Zuziv');
});

async function openAll(page: Page, addresses: readonly (readonly [string, string])[]) {
  const title = page.getByTestId('nav-screen-title');
  for (const [path, expected] of addresses) {
    await test.step(path, async () => {
      await page.goto(path);
      await expect(title).toHaveText(expected);
      await expect(page.getByText('Diese Seite wurde nicht gefunden.')).toBeHidden();
      await page.getByTestId('nav-home-btn').click();
      await expect(page.getByRole('heading', { name: 'Start', level: 1 })).toBeVisible();
      await page.goBack();
      await expect(title).toHaveText(expected);
    });
  }
}

function readAddresses(table: string, projectId: string) {
  return table
    .split('\n')
    .filter((line) => line !== '')
    .map((line) => {
      const [address = '', title = ''] = line.split(' → ');
      return [address.replace(/^\./, `/projects/${projectId}`), title] as const;
    });
}

function firstProject(projects: ReadonlyMap<string, unknown>): string {
  return [...projects.keys()][0] ?? '';
}
