import type { Page } from '@playwright/test';
import type { StartedServer } from '../server/startServer.ts';
import { expect, signIn, test } from './fixtures.ts';
import { letPass } from './letPass.ts';

test.use({ serviceWorkers: 'allow' });

test('an administrator creates an account, and the employee first has to change its password', {
  tag: '@admin',
}, async ({ page }) => {
  await signIn(page, 'office');
  await page.goto('/settings?tab=employees');
  await page.locator('summary', { hasText: 'Mitarbeiter anlegen' }).click();
  await page.getByRole('textbox', { name: 'Name', exact: true }).fill('Lena Fuchs');
  await page.getByRole('textbox', { name: 'Login', exact: true }).fill(' Lena.Fuchs ');
  await page.getByLabel('Passwort', { exact: true }).fill('handed over');
  await page.getByLabel('Passwort bestätigen').fill('handed over');
  const create = page.getByRole('button', { name: 'Mitarbeiter anlegen' });
  await create.click();
  await expect(page.getByText('Bitte prüfen Sie Ihre Eingaben.')).toBeVisible();
  await page.getByLabel('Passwort', { exact: true }).fill('handed over to her');
  await expect(create).toBeDisabled();
  await page.getByLabel('Passwort bestätigen').fill('handed over to her');
  await create.click();
  await expect(page.getByText('Benutzer angelegt.')).toBeVisible();

  await page.getByRole('searchbox').fill('lena');
  await expect(page.getByText('lena.fuchs · Mitarbeiter · Passwortänderung ausstehend')).toBeVisible();
  await page.getByRole('button', { name: 'Abmelden' }).click();
  await expect(page.getByTestId('login-submit')).toBeVisible();
  await signIn(page, 'lena.fuchs', 'handed over to her');
  await expect(page.getByTestId('password-form-panel')).toBeVisible();
});

test('an administrator locks an account by keyboard, and the focus stays in its row', {
  tag: '@admin',
}, async ({ page }) => {
  await signIn(page, 'office');
  await page.goto('/users');
  const account = page.getByRole('listitem').filter({ hasText: 'crew1@' });
  await account.getByRole('button', { name: 'Sperren' }).press('Enter');
  await page.getByRole('button', { name: 'Bestätigen' }).press('Enter');
  await expect(account).toContainText('Gesperrt');
  await expect(account.getByRole('button', { name: 'Entsperren' })).toBeFocused();
});

test('renaming a company after a colleague has renamed it reports the conflict first', {
  tag: '@admin',
}, async ({ page, server }) => {
  await page.clock.install();
  await signIn(page, 'office');
  await page.goto('/settings?tab=company');
  const name = page.getByLabel('Unternehmensname');
  const save = panel(page, 'Unternehmensdaten').getByRole('button', { name: 'Speichern' });
  await name.fill('Musterbau Nord');
  renameByColleague(server, 'Musterbau Süd');
  // Returning to the window refetches the company with the colleague's name, while the form keeps the typed one.
  await letPass(page, 31_000);
  const reloaded = page.waitForResponse('**/api/company');
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange', { bubbles: true })));
  await reloaded;
  await save.click();
  await expect(page.getByText('Die Daten wurden inzwischen geändert.')).toBeVisible();
  expect(companyOf(server).name).toBe('Musterbau Süd');
  await expect(name).toHaveValue('Musterbau Nord');

  await save.click();
  await expect(page.getByText('Änderungen gespeichert.')).toBeVisible();
  expect(companyOf(server).name).toBe('Musterbau Nord');
});

test('the settings of the photo caption are saved even if the caption is switched off', {
  tag: '@admin',
}, async ({ page, server }) => {
  await signIn(page, 'office');
  await page.goto('/settings?tab=company');
  const caption = panel(page, 'Foto-Beschriftung');
  await caption.getByLabel('Firma').fill('Musterbau Süd');
  await caption.getByLabel('Koordinaten').uncheck();
  await caption.getByLabel('Fotobeschriftung anzeigen').uncheck();
  await caption.getByRole('button', { name: 'Speichern' }).click();
  await expect(caption.getByText('Änderungen gespeichert.')).toBeVisible();
  expect(companyOf(server).photoCaption).toMatchObject({
    enabled: false,
    company: 'Musterbau Süd',
    coordinates: false,
    date: true,
    revision: 4,
  });
});

test('cloud storage is connected through its consent page, reports failures, and can be switched off again', {
  tag: '@admin',
}, async ({ page }) => {
  await signIn(page, 'office');
  await page.goto('/settings?tab=company');
  const storage = panel(page, 'Fotospeicher');
  const press = (name: string) => storage.getByRole('button', { name }).click();
  const connect = async (answer: string) => {
    await press('Google Drive verbinden');
    await storage.getByRole('link', { name: 'Google-Autorisierung öffnen' }).click();
    await page.getByRole('link', { name: answer, exact: true }).click();
  };

  await connect('Refuse');
  await expect(storage.getByText('fehlgeschlagen: access_denied')).toBeInViewport();
  await connect('Allow, and be out of reach from then on');
  await expect(storage.getByText('Cloud-Speicher erfolgreich verbunden.')).toBeInViewport();
  await expect(page).toHaveURL(/\/settings\?tab=company$/);
  await page.reload();
  await expect(storage.getByText('Verbunden', { exact: true })).toBeVisible();
  await expect(storage.getByRole('alert')).toHaveCount(0);

  await press('Google Drive verwenden');
  await expect(storage.getByRole('button', { name: 'Auf lokalen Server umschalten' })).toBeVisible();
  await press('Verbindung prüfen');
  await expect(storage.getByText('Google Drive ist vorübergehend nicht erreichbar.')).toBeVisible();
  await expect(storage.getByText('Verbindungsfehler')).toBeVisible();
  await press('Auf lokalen Server umschalten');
  await expect(storage.getByText('Lokaler Server')).toBeVisible();
  await press('Verbindung prüfen');
  await expect(storage.getByText('Verbindung zum Speicher bestätigt.')).toBeVisible();
});

test('the photo storage settings only show the latest error', { tag: '@admin' }, async ({ page, server }) => {
  await signIn(page, 'office');
  await page.goto('/settings?tab=company');
  const storage = panel(page, 'Fotospeicher');
  await storage.getByRole('button', { name: 'Google Drive verbinden' }).click();
  await storage.getByLabel('Autorisierungscode').fill('mistyped');
  await storage.getByRole('button', { name: 'Verbindung abschließen' }).click();
  await expect(storage.getByRole('alert')).toContainText('Die OAuth-Sitzung ist abgelaufen');

  server.testControls.injectFault({
    path: '/test$',
    what: { type: 'REFUSE', status: 429, code: 'RATE_LIMITED' },
  });
  await storage.getByRole('button', { name: 'Verbindung prüfen' }).click();
  await expect(storage.getByRole('alert')).toContainText('Zu viele Anfragen');
});

test('a language chosen offline is saved on the server once the server is available', {
  tag: '@admin',
}, async ({ page, context, server }) => {
  await signIn(page, 'crew1');
  await expect(page.getByText(/^Offline (teilweise )?vorbereitet/)).toBeVisible({ timeout: 30_000 });
  await page.getByRole('link', { name: 'Mehr' }).last().click();
  await page.getByRole('link', { name: 'Einstellungen' }).last().click();
  await context.setOffline(true);
  await expect(page.getByText('Verbindung zum Server erforderlich')).toBeVisible();
  await page.getByLabel('Sprache').selectOption('ru');
  await expect(page.getByText('Изменения сохранены.')).toBeVisible();

  let requests = 0;
  page.on('request', (request) => {
    if (request.method() === 'PATCH') requests += 1;
  });
  server.testControls.injectFault({ path: '^/me/preferences$', what: { type: 'REFUSE', status: 503 } });
  await context.setOffline(false);
  await expect.poll(() => userOf(server, 'crew1').languageMode, { timeout: 70_000 }).toBe('ru');
  await page.reload();
  await expect(page.getByRole('heading', { name: 'Настройки' })).toBeVisible();
  expect(requests).toBe(2);
});

function panel(page: Page, title: string) {
  return page.locator('section.panel', { has: page.getByRole('heading', { name: title, level: 2 }) });
}

function userOf(server: StartedServer, login: string) {
  const user = [...server.store.records.users.values()].find((candidate) => candidate.login === login);
  if (!user) throw new Error(`Nobody is called ${login}`);
  return user;
}

function companyOf(server: StartedServer) {
  const company = server.store.records.companies.get(userOf(server, 'office').companyId);
  if (!company) throw new Error('The demo company is missing');
  return company;
}

function renameByColleague(server: StartedServer, name: string) {
  const company = companyOf(server);
  company.name = name;
  company.version += 1;
}
