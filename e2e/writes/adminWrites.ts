import type { Locator, Page } from '@playwright/test';
import { demoPassword } from '../../server/demo/demoPassword.ts';
import { expect } from '../fixtures.ts';
import type { OnlineWrite } from './OnlineWrite.ts';

export const adminWrites: readonly OnlineWrite[] = [
  {
    name: 'a new employee',
    changed: 'account',
    login: 'office',
    address: '/settings?tab=employees',
    request: /^POST .*\/company\/employees$/,
    open: openNewEmployee,
    async prepare(page, word) {
      await page.getByRole('textbox', { name: 'Name', exact: true }).fill(`Lena ${word}`);
      await page.getByRole('textbox', { name: 'Login', exact: true }).fill(`lena.${word}`);
      await page.getByLabel('Passwort', { exact: true }).fill('handed over to her');
      await page.getByLabel('Passwort bestätigen').fill('handed over to her');
    },
    press: (page) => page.getByRole('button', { name: 'Mitarbeiter anlegen' }).click(),
    async expectStored(page) {
      await expect(page.getByText('Benutzer angelegt.')).toBeVisible();
      await expect(page.getByLabel('Passwort', { exact: true })).toHaveValue('');
    },
    expectKept: (page, word) =>
      expect(page.getByRole('textbox', { name: 'Login', exact: true })).toHaveValue(`lena.${word}`),
  },
  {
    name: 'the name of an employee',
    changed: 'account',
    login: 'office',
    address: '/users',
    request: /^PATCH .*\/users\/[^/]+$/,
    open: (page) => expand(employee(page).getByRole('button', { name: 'Benutzer bearbeiten' })),
    prepare: (page, word) => employee(page).getByLabel('Name').fill(`Anna ${word}`),
    press: (page) => save(employee(page)),
    expectStored: (page) => expectSaved(employee(page)),
    expectKept: (page, word) => expect(employee(page).getByLabel('Name')).toHaveValue(`Anna ${word}`),
  },
  {
    name: 'a locked account',
    changed: 'account',
    login: 'office',
    address: '/users',
    request: /^PATCH .*\/blocked$/,
    async press(page, word) {
      await account(page, word).getByRole('button', { name: 'Sperren' }).click();
      await confirmBlock(page);
    },
    pressAgain: confirmBlock,
    async expectStored(page, word) {
      await expect(page.getByRole('dialog')).toHaveCount(0);
      await expect(account(page, word)).toContainText('Gesperrt');
    },
  },
  {
    name: 'the name of the company',
    changed: 'company',
    login: 'office',
    address: '/settings?tab=company',
    request: /^PATCH .*\/company$/,
    prepare: (page, word) => page.getByLabel('Unternehmensname').fill(`Musterbau ${word}`),
    press: (page) => save(panel(page, 'Unternehmensdaten')),
    expectStored: (page) => expectSaved(panel(page, 'Unternehmensdaten')),
    expectKept: (page, word) => expect(page.getByLabel('Unternehmensname')).toHaveValue(`Musterbau ${word}`),
  },
  {
    name: 'the user’s password',
    changed: 'password',
    login: 'office',
    address: '/settings',
    request: /^POST .*\/me\/password$/,
    async prepare(page, word) {
      // The third change restores the usual password, which the other tests need.
      const step = 'abc'.indexOf(word.slice(-1));
      const [before = '', after = ''] = [
        demoPassword,
        'another for now',
        'one more for now',
        demoPassword,
      ].slice(step);
      await page.getByTestId('pw-current').fill(before);
      await page.getByTestId('pw-new').fill(after);
      await page.getByTestId('pw-confirm').fill(after);
    },
    press: (page) => page.getByTestId('pw-submit').click(),
    expectStored: (page) => expect(page.getByTestId('pw-saved')).toBeVisible(),
  },
  {
    name: 'the settings of the photo storage',
    changed: 'photoStorage',
    login: 'office',
    address: '/settings?tab=company',
    request: /^PUT .*\/google-drive\/config$/,
    isRepeated: true,
    prepare: (page, word) => clientId(page).fill(`client ${word}`),
    press: (page) => save(panel(page, 'Fotospeicher')),
    expectStored: (page) => expect(page.getByText('OAuth-Einstellungen gespeichert.')).toBeVisible(),
    expectKept: (page, word) => expect(clientId(page)).toHaveValue(`client ${word}`),
  },
  {
    name: 'the photo caption',
    changed: 'photoCaption',
    login: 'office',
    address: '/settings?tab=company',
    request: /^PUT .*\/photos\/caption$/,
    prepare: (page, word) => page.getByLabel('Firma').fill(`Bau ${word}`),
    press: (page) => save(panel(page, 'Foto-Beschriftung')),
    expectStored: (page) => expectSaved(panel(page, 'Foto-Beschriftung')),
    expectKept: (page, word) => expect(page.getByLabel('Firma')).toHaveValue(`Bau ${word}`),
  },
  {
    name: 'a new drum',
    changed: 'stock',
    login: 'office',
    address: '/materials',
    request: /^POST .*\/drums$/,
    open: openDrumForm,
    prepare: fillDrum,
    press: save,
    async expectStored(page, word) {
      await expectSaved(page);
      await expect(drum(page, word)).toHaveCount(1);
    },
    expectKept: (page, word) => expect(page.getByLabel('Trommel-Nr.')).toHaveValue(`DR ${word}`),
  },
  {
    name: 'a drum marked as empty',
    changed: 'stock',
    login: 'office',
    address: '/materials',
    request: /^PATCH .*\/drums\/[^/]+$/,
    prepare: addDrum,
    press: (page, word) => drum(page, word).getByRole('button', { name: 'Als leer markieren' }).click(),
    expectStored: (page, word) => expect(drum(page, word).locator('.badge').nth(1)).toHaveText('Leer'),
  },
  {
    name: 'a removed drum',
    changed: 'stock',
    login: 'office',
    address: '/materials',
    request: /^DELETE .*\/drums\/[^/]+$/,
    prepare: addDrum,
    async press(page, word) {
      await drum(page, word).getByRole('button', { name: 'Löschen' }).click();
      await page.getByRole('button', { name: 'Bestätigen' }).click();
    },
    expectStored: (page, word) => expect(drum(page, word)).toHaveCount(0),
  },
  {
    name: 'the company’s cloud settings',
    changed: 'cloud',
    login: 'office',
    address: '/cloud-storage',
    request: /^PUT .*\/cloud\/config$/,
    async prepare(page, word) {
      await page.getByLabel('Stammordner des Unternehmens').fill(`Archiv ${word}`);
      await page.getByLabel('Passwort').fill(word);
    },
    press: save,
    expectStored: (page) => expect(page.locator('.cloud-outcome')).toContainText('gespeichert'),
    expectKept: (page, word) =>
      expect(page.getByLabel('Stammordner des Unternehmens')).toHaveValue(`Archiv ${word}`),
  },
  {
    name: 'a project moved to the trash',
    changed: 'trash',
    login: 'office',
    address: '/projects/Gartenstadt/manage',
    request: /^POST .*\/trash$/,
    async prepare(page) {
      await page.getByRole('button', { name: 'Projekt löschen' }).click();
      await page.getByRole('textbox').fill('Gartenstadt');
    },
    press: (page) => page.getByRole('button', { name: 'Projekt löschen bestätigen' }).click(),
    expectStored: (page) => expect(page.getByRole('region', { name: 'Gartenstadt' })).toBeVisible(),
    async undo(page) {
      const trashed = page.getByRole('region', { name: 'Gartenstadt' });
      await trashed.getByRole('button', { name: 'Wiederherstellen' }).click();
      await page.getByRole('dialog').getByRole('button', { name: 'Wiederherstellen' }).click();
      await expect(trashed).toHaveCount(0);
    },
  },
];

type Place = Pick<Page, 'getByRole' | 'getByText'>;

const expectSaved = (place: Place) => expect(place.getByText('Änderungen gespeichert.')).toBeVisible();
const panel = (page: Page, title: string) =>
  page.locator('section.panel', { has: page.getByRole('heading', { name: title, level: 2 }) });

const clientId = (page: Page) => page.getByLabel('Client ID').first();

const account = (page: Page, word: string) =>
  page.getByRole('listitem').filter({ hasText: `Kolonne ${'abc'.indexOf(word.slice(-1)) + 5}` });

const employee = (page: Page) => page.getByRole('listitem').filter({ hasText: 'crew4 ·' });

function save(place: Place) {
  return place.getByRole('button', { name: 'Speichern' }).first().click();
}

function confirmBlock(page: Page) {
  return page.getByRole('button', { name: 'Bestätigen' }).click();
}

/** The form is already open if it contains restored input. */
async function expand(toggle: Locator) {
  if ((await toggle.getAttribute('aria-expanded')) === 'false') await toggle.click();
}

function openDrumForm(page: Page) {
  return expand(page.getByRole('button', { name: 'Kabeltrommel hinzufügen' }));
}

async function fillDrum(page: Page, word: string) {
  await page.getByLabel('Trommel-Nr.').fill(`DR ${word}`);
  await page.getByLabel('Anfangslänge (m)').fill('1200');
}

async function addDrum(page: Page, word: string) {
  await openDrumForm(page);
  await fillDrum(page, word);
  await save(page);
  await drum(page, word).waitFor();
}

const drum = (page: Page, word: string) =>
  page.locator('.stock-drums > li').filter({ hasText: `DR ${word}` });

/** On a phone the form is collapsed below the list of employees, unless it contains restored input. */
async function openNewEmployee(page: Page) {
  const title = page.locator('summary', { hasText: 'Mitarbeiter anlegen' });
  await title.waitFor();
  if ((await title.locator('..').getAttribute('open')) === null) await title.click();
}
