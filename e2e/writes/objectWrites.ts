/*
 * Lists writes on projects, cabinets, closures, connections, manholes and the work board, made by
 * the office or by a crew, for browser tests. An entry first reaches its form, then enters
 * something derived from `word`, sends it and looks for the same value again. Objects that can be
 * changed only once are chosen by the last letter of `word`, through `pick`, so repeated attempts
 * don't meet an object that is already done. The ticks and the work board have no form: there,
 * `press` alone makes the change.
 */
import type { Page } from '@playwright/test';
import { choose, expect } from '../fixtures.ts';
import type { OnlineWrite } from './OnlineWrite.ts';

/** Picks an item by the last letter of `word`, for writes that each item allows only once. */
const pick = <Item>(word: string, ...items: [Item, Item, Item]) =>
  items['abc'.indexOf(word.slice(-1))] ?? items[0];

/**
 * Used directly as `press` in many entries, which works because it ignores the `word` passed after
 * the page.
 */
const save = (page: Page) => page.getByRole('button', { name: 'Speichern' }).click();

/**
 * Callers use `check()`, which does nothing if the client has found out in the meantime that the item is checked.
 */
const checkbox = (page: Page, name: string) => page.getByRole('checkbox', { name });

/**
 * Waits for the box to be enabled before looking at the tick. A tick alone could be just the
 * effect of the click, while the box is still locked.
 */
async function expectTicked(page: Page, name: string) {
  await expect(checkbox(page, name)).toBeEnabled();
  await expect(checkbox(page, name)).toBeChecked();
}

/**
 * The callbacks use helpers that are declared below this array. That works because they run only
 * after the module has been loaded; calling such a helper directly in an entry would throw a
 * ReferenceError.
 */
export const objectWrites: readonly OnlineWrite[] = [
  {
    name: 'a new project',
    changed: 'project',
    login: 'office',
    address: '/projects/new',
    request: /^POST \/projects$/,
    prepare: (page, word) => page.getByLabel('Projektname').fill(`Hafen ${word}`),
    press: save,
    expectStored: (page, word) =>
      expect(page.getByRole('heading', { level: 1, name: `Hafen ${word}` })).toBeVisible(),
    expectKept: (page, word) => expect(page.getByLabel('Projektname')).toHaveValue(`Hafen ${word}`),
  },
  {
    name: 'a new cabinet',
    changed: 'project',
    login: 'office',
    address: './kvz/new',
    request: /^POST .*\/kvz$/,
    // Uses `word` for both fields, but the checks go by the address: the new page's heading has to
    // contain it, with or without other text around it.
    async prepare(page, word) {
      await page.getByLabel('KVz-Nummer').fill(word);
      await page.getByLabel('Adresse').fill(`Neuweg ${word}`);
    },
    press: save,
    expectStored: (page, word) =>
      expect(page.getByRole('heading', { level: 1, name: new RegExp(`Neuweg ${word}`) })).toBeVisible(),
    expectKept: (page, word) => expect(page.getByLabel('Adresse')).toHaveValue(`Neuweg ${word}`),
  },
  {
    name: 'a checked item of a cabinet',
    changed: 'project',
    login: 'crew1',
    address: './kvz/*/checklist?onlineDetails=1',
    request: /^PATCH .*\/checklist\/[^/]+$/,
    // "a" ticks 'Kabelmontage', "b" and "c" the other two items of `itemOf`. `check()` leaves a
    // ticked box alone, whereas `click()` would clear it.
    press: (page, word) => checkbox(page, itemOf(word)).check(),
    expectStored: (page, word) => expectTicked(page, itemOf(word)),
  },
  {
    name: 'the cassette count of a cabinet',
    changed: 'cabinetCassettes',
    login: 'crew1',
    address: './kvz/*/cassettes?onlineDetails=1',
    request: /^PATCH .*\/cassettes$/,
    open: (page) => page.getByRole('button', { name: 'Bearbeiten' }).click(),
    // Raises the count by one click and ignores `word`, so the result depends on the count that
    // was stored before.
    prepare: (page) => page.getByRole('button', { name: 'Kassettenanzahl erhöhen' }).click(),
    press: save,
    async expectStored(page, word) {
      await expect(page.getByRole('dialog')).toHaveCount(0);
      // The expected count rises with the letter: 6 for "a", 7 for "b" and 8 for "c". The attempts
      // build on one another, so they have to be stored in this order, once each.
      await expect(page.getByText(`Kassettenmontage ${pick(word, 6, 7, 8)}/12`)).toBeVisible();
    },
  },
  {
    name: 'markers at a cabinet',
    changed: 'fibre',
    login: 'crew1',
    address: './kvz/*/checklist?onlineDetails=1',
    request: /^PATCH .*\/ends\/[AB]$/,
    open: (page) => page.getByRole('button', { name: 'Bearbeiten' }).first().click(),
    // "a" enters 151, "b" 152 and "c" 153, so a value left over from another attempt can't pass
    // for the new one.
    prepare: (page, word) => page.getByLabel('Endmarkierung · Ende B').fill(markerOf(word)),
    press: save,
    // The value is looked for only after the dialog has closed, and with its unit, as in '151 m'.
    async expectStored(page, word) {
      await expect(page.getByRole('dialog')).toHaveCount(0);
      await expect(page.getByText(`${markerOf(word)} m`)).toBeVisible();
    },
    expectKept: (page, word) => expect(page.getByLabel('Endmarkierung · Ende B')).toHaveValue(markerOf(word)),
  },
  {
    name: 'markers at a closure',
    changed: 'closure',
    login: 'crew1',
    address: './muffen/M1/checklist?onlineDetails=1',
    request: /^PATCH .*\/ends\/[AB]$/,
    open: (page) => page.getByTestId('muffe-checklist-cable-length-btn').click(),
    prepare: (page, word) => page.getByTestId('muffe-cable-marker-a').fill(markerOf(word)),
    press: (page) => page.getByTestId('muffe-cable-length-save').click(),
    // Relies on the page's own sign that the markers were saved; the value isn't compared here.
    expectStored: (page) => expect(page.getByTestId('muffe-cable-length-saved')).toBeVisible(),
    expectKept: (page, word) => expect(page.getByTestId('muffe-cable-marker-a')).toHaveValue(markerOf(word)),
  },
  {
    name: 'a checked direction',
    changed: 'closure',
    login: 'crew1',
    address: './muffen/M1/works?onlineDetails=1',
    request: /^PATCH .*\/works\/[^/]+$/,
    press: (page, word) => preparedBox(page, word).check(),
    // Does the same as `expectTicked`, which can't be used because it finds a box by name, and
    // several boxes here have the same name.
    async expectStored(page, word) {
      await expect(preparedBox(page, word)).toBeEnabled();
      await expect(preparedBox(page, word)).toBeChecked();
    },
  },
  {
    name: 'a comment on a closure',
    changed: 'closureComment',
    login: 'crew1',
    address: './muffen/M1/comments?onlineDetails=1',
    request: /^POST .*\/comments$/,
    prepare: (page, word) => commentText(page).fill(`Deckel ${word}`),
    press: (page) => page.getByRole('button', { name: 'Kommentar hinzufügen' }).click(),
    // One matching comment proves that it was stored and not sent twice. The field must also be
    // empty again, which it isn't while the text is still waiting there.
    async expectStored(page, word) {
      await expect(page.getByRole('listitem').filter({ hasText: `Deckel ${word}` })).toHaveCount(1);
      await expect(commentText(page)).toHaveValue('');
    },
    expectKept: (page, word) => expect(commentText(page)).toHaveValue(`Deckel ${word}`),
  },
  {
    name: 'the name of a closure',
    changed: 'network',
    login: 'office',
    address: './muffen',
    request: /^PATCH .*\/muffen\/[^/]+$/,
    async open(page) {
      // Found by its position, since each write changes its name.
      await page.locator('main a[href*="/muffen/"]').last().click();
      // The link leads to the closure's page, and the name can only be edited behind this tile.
      await page.getByTestId('muffe-tile-details').click();
    },
    prepare: (page, word) => page.getByLabel('Muffenbezeichnung').fill(`Muffe ${word}`),
    press: save,
    expectStored: (page, word) =>
      expect(page.getByRole('heading', { level: 1, name: new RegExp(`Muffe ${word}`) })).toBeVisible(),
  },
  {
    name: 'the line identifier of a connection',
    changed: 'network',
    login: 'office',
    address: './muffen/M2/works',
    request: /^PATCH .*\/connections\/[^/]+$/,
    // The command is inside the menu of the first connection, so the menu has to be opened first.
    async open(page) {
      await page.getByRole('button', { name: 'Mehr' }).first().click();
      await page.getByRole('button', { name: 'Leitungskennzeichnung ändern' }).click();
    },
    prepare: (page, word) => lineName(page).fill(`L ${word}`),
    press: save,
    // The field disappears when the form closes, and that is the only thing checked.
    async expectStored(page) {
      await expect(lineName(page)).toHaveCount(0);
    },
    expectKept: (page, word) => expect(lineName(page)).toHaveValue(`L ${word}`),
  },
  {
    name: 'a removed connection',
    changed: 'network',
    login: 'office',
    address: './muffen/M2/works',
    request: /^DELETE .*\/connections\/[^/]+$/,
    // Creates the connection that will be removed, so each attempt has its own, labelled for
    // example 'V a'. It ends with the menu of that connection open, which `press` relies on.
    async prepare(page, word) {
      await page.getByRole('button', { name: 'Verbindung hinzufügen' }).click();
      await choose(page, 'Zielobjekt', 'KVz 17');
      await lineName(page).fill(`V ${word}`);
      // The button that opens the form and the one that sends it have the same name. The last one
      // in page order belongs to the form.
      await page.getByRole('button', { name: 'Verbindung hinzufügen' }).last().click();
      await direction(page, word).getByRole('button', { name: 'Mehr' }).click();
    },
    // Removing takes two clicks, and only the confirmation completes it.
    async press(page, word) {
      await direction(page, word).getByRole('button', { name: 'Verbindung entfernen' }).click();
      await page.getByRole('button', { name: 'Bestätigen' }).click();
    },
    async pressAgain(page, word) {
      await direction(page, word).getByRole('button', { name: 'Verbindung entfernen' }).click();
      // There is no confirmation if the connection has already been removed.
      const confirm = page.getByRole('button', { name: 'Bestätigen' });
      // Either outcome ends the loop: if a confirmation appears it is clicked, and if the
      // connection has already gone there is nothing left to click. `toPass` repeats the block
      // until the check in it succeeds.
      await expect(async () => {
        if (await confirm.isVisible()) await confirm.click();
        // The short timeout makes a round fail quickly, so that the next one looks for the
        // confirmation again. With a long one, a confirmation that appears late would stay
        // unanswered in the meantime.
        await expect(direction(page, word)).toHaveCount(0, { timeout: 500 });
      }).toPass();
    },
    expectStored: (page, word) => expect(direction(page, word)).toHaveCount(0),
  },
  {
    name: 'a new manhole',
    changed: 'network',
    login: 'office',
    address: './schachts/new',
    request: /^POST .*\/schachts$/,
    // Only the number carries `word`; the address is the same for each attempt.
    async prepare(page, word) {
      await page.getByLabel('Schachtnummer').fill(`S ${word}`);
      await page.getByLabel('Adresse').fill('Mühlenweg 3');
    },
    press: save,
    expectStored: (page, word) =>
      expect(page.getByRole('heading', { level: 1, name: new RegExp(`S ${word}`) })).toBeVisible(),
    expectKept: (page, word) => expect(page.getByLabel('Schachtnummer')).toHaveValue(`S ${word}`),
  },
  {
    name: 'a task taken by a crew',
    changed: 'workBoard',
    login: 'crew1',
    address: './work.title',
    request: /^PATCH .*\/assignee$/,
    press: (page, word) =>
      boardCard(page, word)
        .getByRole('button', { name: /übernehmen/ })
        .click(),
    // The card has to finish its work first, since the name could be shown before the change is
    // stored.
    async expectStored(page, word) {
      await expect(boardCard(page, word)).toHaveAttribute('aria-busy', 'false');
      await expect(boardCard(page, word)).toContainText('Jonas Beck');
    },
  },
];

/**
 * These three must be items that are still open, as `check()` sends nothing for an item that is
 * already ticked.
 */
const itemOf = (word: string) => pick(word, 'Kabelmontage', 'Endkappenmontage', 'Kabelvorbereitung');
/**
 * Counts from 151 by the position in 'abckde': "k" comes after "c" and gives 154, "d" gives 155. A
 * letter that isn't listed gives 150.
 */
const markerOf = (word: string) => `${151 + 'abckde'.indexOf(word.slice(-1))}`;
const commentText = (page: Page) => page.getByRole('textbox', { name: 'Kommentar' });
const lineName = (page: Page) => page.getByRole('textbox', { name: 'Leitungskennzeichnung' });
/**
 * Goes by the label that `prepare` entered, so it finds the same connection before and after the
 * removal.
 */
const direction = (page: Page, word: string) =>
  page.getByRole('listitem').filter({ hasText: `Leitungskennzeichnung: V ${word}` });
/**
 * `nth` counts from zero, so "a" takes the third box, "b" the fourth and "c" the fifth.
 */
const preparedBox = (page: Page, word: string) =>
  checkbox(page, 'Vorbereitung zum Spleißen').nth(pick(word, 2, 3, 4));
/**
 * The word boundary keeps 'KVz 2' from matching 'KVz 20'. The card is found through the link
 * inside it, since the text of the card may mention other cabinets.
 */
const boardCard = (page: Page, word: string) =>
  page.locator('.board-card').filter({
    has: page.getByRole('link', { name: new RegExp(`^${pick(word, 'KVz 2', 'KVz 3', 'KVz 5')}\\b`) }),
  });
