/*
 * Lists writes made while a project is imported from a workbook, from uploading the file to
 * creating the project, for browser tests. Most of the work lies in bringing the import to the
 * point where a single click sends the request; `press` is then that click. The entries that edit
 * an existing import may find their form already open, so some `open` callbacks first wait for the
 * page and then look at its state. New imports get a workbook built in memory from a shared
 * sample, with `word` as the project's name.
 */
import type { Page } from '@playwright/test';
import { soundConcept } from '../../server/project-imports/samples/soundConcept.ts';
import { writeWorkbook } from '../../server/project-imports/writeWorkbook.ts';
import { expect } from '../fixtures.ts';
import { importStep, uploadWorkbook, workbookType } from '../uploadWorkbook.ts';
import type { OnlineWrite } from './OnlineWrite.ts';

/**
 * Matches part of a name, in any case, since `exact` isn't set. Names that need a firm start are
 * given as regular expressions with `^`.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });

/** Writes a valid workbook for a project with this name. */
function makeWorkbook(name: string): Promise<Buffer> {
  // Takes the first row of the sheet without its first cell; the default `[]` covers a sheet with
  // no rows. A row [x, 1, 2] and the name "a" give [a, 1, 2].
  const [[, ...rest] = []] = soundConcept.ProjectInfo;
  // Spreads the sample into a new object, so the shared `soundConcept` keeps its own ProjectInfo.
  // The new sheet has exactly one row.
  return writeWorkbook({ ...soundConcept, ProjectInfo: [[name, ...rest]] }, 'de');
}

/** Returns a different number for each `word`. */
const numberOf = (word: string) => `${word.charCodeAt(word.length - 1) - 50}`;

export const importWrites: readonly OnlineWrite[] = [
  {
    name: 'an engineering fix in an import',
    changed: 'projectImport',
    login: 'office',
    address: '/projects/import/Ulmenhof',
    request: /^POST .*\/engineering-review\/action$/,
    takesLong: true,
    // `isVisible()` answers at once without waiting. Waiting for the tab first makes sure that the
    // page has been rendered, otherwise an open form could be missed and the tab clicked again.
    async open(page) {
      const tab = page.getByRole('tab', { name: 'Objekte' });
      await tab.waitFor();
      // The form is already open after the user has signed in again.
      if (await page.getByLabel('Anmerkung').isVisible()) return;
      await tab.click();
      await button(page, /^KVz 401/).click();
    },
    // The change has to be checked before it can be confirmed. Waiting for the enabled button
    // means that `press` has something to send.
    async prepare(page, word) {
      await page.getByLabel('Anmerkung').fill(word);
      await button(page, 'Auswirkungen prüfen').click();
      await expect(button(page, 'Bestätigen und speichern')).toBeEnabled();
    },
    // Only replaces the text; unlike `prepare`, it doesn't start another check.
    typeOn: (page, word) => page.getByLabel('Anmerkung').fill(word),
    press: (page) => button(page, 'Bestätigen und speichern').click(),
    expectStored: (page) => expect(page.getByText(/^Im Entwurf gespeichert/)).toBeVisible(),
    expectKept: (page, word) => expect(page.getByLabel('Anmerkung')).toHaveValue(word),
  },
  {
    name: 'a new EVS in an import',
    changed: 'projectImport',
    login: 'office',
    address: '/projects/import/Ulmenhof',
    request: /^POST .*\/engineering-review\/action$/,
    takesLong: true,
    // The same pattern as above: wait for the task, then look for the editor without waiting. The
    // last click opens the part of the editor in which the number is entered.
    async open(page) {
      const task = page.getByRole('article').filter({ hasText: 'EVS-Positionen nicht zugewiesen (HK 4)' });
      await task.waitFor();
      // The editor is already open after the user has signed in again.
      const isOpen = await page.locator('.import-editor').isVisible();
      if (isOpen) return;
      await task.getByRole('button', { name: 'EVS zuweisen' }).click();
      await page.getByText(/^Vorhandene EVS/).click();
    },
    // The field takes a number, so `word` is turned into one by the code of its last letter: "a"
    // has code 97 and gives 47, "b" gives 48. Words with the same last letter share a number.
    prepare: (page, word) => page.getByLabel('Nummer des neuen EVS').fill(numberOf(word)),
    press: (page) => button(page, 'EVS hinzufügen').click(),
    // The lookahead stops a longer number from passing: 'EVS 47' matches, 'EVS 470' doesn't.
    expectStored: (page, word) =>
      expect(
        page.getByText(new RegExp(`^Im Entwurf gespeichert.*EVS ${numberOf(word)}(?!\\d)`)),
      ).toBeVisible(),
    expectKept: (page, word) => expect(page.getByLabel('Nummer des neuen EVS')).toHaveValue(numberOf(word)),
  },
  {
    name: 'a corrected cell of a workbook',
    changed: 'projectImport',
    login: 'office',
    address: '/projects/import/Ulmenhof',
    request: /^POST .*\/excel-correction$/,
    takesLong: true,
    // The button's label names what a click would do, so 'ausblenden' means that the rows are
    // already shown. `textContent()` waits for the button to exist. Clicking again would hide the
    // rows and the cell with them.
    async open(page) {
      const rows = button(page, /^Zeilen der Quelldatei (öffnen|ausblenden)/);
      // The rows are already open after the user has signed in again.
      if ((await rows.textContent())?.endsWith('ausblenden')) return;
      await rows.click();
      await page.getByRole('combobox', { name: 'Blatt', exact: true }).selectOption('Schacht');
      await page.locator('summary', { hasText: 'Zeile 3 ·' }).click();
      await button(page, /^C · Address/).click();
    },
    prepare: (page, word) => page.getByLabel('Neuer Wert').fill(`Neuweg ${word}`),
    press: (page) => button(page, 'Speichern und prüfen').click(),
    expectStored: (page, word) => expect(button(page, /^C · Address/)).toContainText(`Neuweg ${word}`),
    expectKept: (page, word) => expect(page.getByLabel('Neuer Wert')).toHaveValue(`Neuweg ${word}`),
  },
  {
    name: 'a decision on a conflict in a workbook',
    changed: 'projectImport',
    login: 'office',
    address: '/projects/import/Ulmenhof',
    request: /^POST .*\/resolve-conflict$/,
    takesLong: true,
    async open(page) {
      await page.locator('summary', { hasText: 'Technische Diagnose' }).click();
      // Narrows the search to one kind of conflict, since other conflicts may offer the same
      // button.
      const conflict = page.locator('.import-conflict').filter({ hasText: 'Doppelter EVS-Steckplatz' });
      await conflict.getByRole('button', { name: 'Später prüfen' }).click();
    },
    prepare: (page, word) => page.getByLabel(/^Begründung/).fill(word),
    press: (page) => button(page, /^Entscheidung speichern/).click(),
    expectStored: (page, word) =>
      expect(page.locator('.import-conflict').getByText(`Zurückgestellt: ${word}`)).toBeVisible(),
    expectKept: (page, word) => expect(page.getByLabel(/^Begründung/)).toHaveValue(word),
  },
  {
    name: 'a POP of a partly read plan',
    changed: 'projectImport',
    login: 'office',
    address: '/projects/import/Ahornhof',
    request: /^POST .*\/pop-review$/,
    takesLong: true,
    prepare: (page, word) => page.getByLabel('Bezeichnung', { exact: true }).first().fill(word),
    // Takes the first button, to go with the first name field that `prepare` filled.
    press: (page) => button(page, 'Bestätigen').first().click(),
    expectStored: (page, word) => expect(page.getByRole('heading', { name: word })).toBeVisible(),
    expectKept: (page, word) =>
      expect(page.getByLabel('Bezeichnung', { exact: true }).first()).toHaveValue(word),
  },
  {
    name: 'a new import',
    changed: 'projectImport',
    login: 'office',
    address: '/projects/import',
    request: /^POST .*\/excel\/preview$/,
    takesLong: true,
    // Sets the file on the input itself, from memory, so no file dialog or file on disk is
    // involved.
    async prepare(page, word) {
      const file = { name: `${word}.xlsx`, mimeType: workbookType, buffer: await makeWorkbook(word) };
      await page.locator('input[type=file]').setInputFiles(file);
    },
    press: (page) => button(page, 'Hochladen & prüfen').click(),
    // The upload counts as stored once the wizard has moved on to this step; `word` isn't looked
    // for.
    expectStored: (page) => expect(importStep(page, 'Excel-Fehler')).toHaveAttribute('aria-current', 'step'),
  },
  {
    name: 'the project created from an import',
    changed: 'importedProject',
    login: 'office',
    address: '/projects/import',
    request: /^POST .*\/apply$/,
    takesLong: true,
    // Goes through the whole wizard, because the project can only be created at its end. Every
    // step unlocks the next one, so the order is fixed, and the warnings have to be accepted
    // before going on.
    async prepare(page, word) {
      await uploadWorkbook(page, await makeWorkbook(word));
      await importStep(page, 'Prüfung & Diff').click();
      await page.getByLabel('Ich habe die Warnungen geprüft und verstanden.').check();
      await button(page, 'Weiter').click();
      await button(page, /^Import freigeben/).click();
      await expect(button(page, 'Projekt erstellen')).toBeEnabled();
    },
    press: (page) => button(page, 'Projekt erstellen').click(),
    // After the status has been checked, either the project exists or the button is offered again.
    // Waiting for whichever appears first lets `isVisible()` give a reliable answer, and the click
    // is left out if the project has already been created.
    async pressAgain(page) {
      await button(page, 'Sitzungsstatus prüfen').click();
      const create = button(page, 'Projekt erstellen');
      const created = page.getByRole('heading', { name: 'Projekt erfolgreich erstellt' });
      await create.or(created).waitFor();
      if (await create.isVisible()) await create.click();
    },
    expectStored: (page) =>
      expect(page.getByRole('heading', { name: 'Projekt erfolgreich erstellt' })).toBeVisible(),
  },
];
