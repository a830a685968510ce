/*
 * Lists writes on the pages of POPs, bundles, closures and cables, such as corrections, comments
 * and new objects, for browser tests. Short helpers find buttons and fields by their German
 * labels, and the same helper serves for filling a field and for checking it later. Where an
 * object can be used only once, the last letter of `word` selects another one for the next
 * attempt, by way of `numberOf`. Some entries first create or prepare what they then change, so
 * `prepare` may itself send requests before `press` sends the one that `request` describes.
 */
import type { Page } from '@playwright/test';
import { choose, expect } from '../fixtures.ts';
import type { OnlineWrite } from './OnlineWrite.ts';

/**
 * The exact name keeps 'Bearbeiten' or 'Speichern' from matching longer labels that contain it.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
/**
 * Can be given directly as `press`: the `word` that is passed as a second argument is ignored.
 */
const save = (page: Page) => press(page, 'Speichern');
/**
 * A click on a summary toggles it, so this closes a section that is already open.
 */
const unfold = (page: Page, name: string) => page.locator('summary').filter({ hasText: name }).click();

/** Returns a different number for each `word`. */
const numberOf = (word: string) => 40 + 'abckde'.indexOf(word.slice(-1));

/**
 * Limited to the dialog, so that a field with this label elsewhere on the page can't be taken by
 * mistake.
 */
const note = (page: Page) => page.getByRole('dialog').getByLabel('Anmerkung');
const reason = (page: Page) => page.getByLabel('Grund der Korrektur');
const commentText = (page: Page) => page.getByRole('textbox', { name: 'Kommentar' });
const comment = (page: Page, text: string) => page.getByRole('listitem').filter({ hasText: text });
/**
 * Finds the section by its old name and only while it is open, so it depends on `unfold` having
 * been called.
 */
const openTube = (page: Page) => page.locator('details[open]').filter({ hasText: 'HK-Bd 3' });
const tubeName = (page: Page) => openTube(page).getByLabel('Bezeichnung');

export const networkWrites: readonly OnlineWrite[] = [
  {
    name: 'a corrected note',
    changed: 'correction',
    login: 'office',
    address: './pops/Aue/details',
    request: /^PATCH .*\/edit\/Pop\/[^/]+$/,
    open: (page) => press(page, 'Bearbeiten'),
    prepare: (page, word) => note(page).fill(`Schlüssel ${word}`),
    press: save,
    // Checks that the dialog has gone first, so the text found afterwards is on the page and not
    // in the dialog.
    async expectStored(page, word) {
      await expect(page.getByRole('dialog')).toHaveCount(0);
      await expect(page.getByText(`Schlüssel ${word}`).first()).toBeVisible();
    },
    expectKept: (page, word) => expect(note(page)).toHaveValue(`Schlüssel ${word}`),
  },
  {
    name: 'the preview of a correction',
    changed: 'preview',
    login: 'office',
    address: './bundles/MRV',
    request: /^POST .*\/edit\/MicroductBundle\/[^/]+\/preview$/,
    takesLong: true,
    isRepeated: true,
    // The second button only becomes available through the first, so the order matters.
    async open(page) {
      await press(page, 'Bearbeiten');
      await press(page, 'Technische Daten korrigieren');
    },
    prepare: (page, word) => reason(page).fill(`Aufmaß ${word}`),
    press: (page) => press(page, 'Änderungen prüfen'),
    // The offer to confirm is the result of the preview. It isn't clicked here, so the correction
    // isn't applied.
    expectStored: (page) => expect(page.getByRole('button', { name: 'Änderungen bestätigen' })).toBeVisible(),
    expectKept: (page, word) => expect(reason(page)).toHaveValue(`Aufmaß ${word}`),
  },
  {
    name: 'a correction that creates a plan revision',
    changed: 'correction',
    login: 'office',
    address: './muffen',
    request: /^POST .*\/edit\/SplicePlan\/[^/]+\/apply$/,
    async prepare(page, word) {
      // A closure can only have one draft, so each attempt uses another closure. The last one is found without its
      // name, which another write changes.
      const owner = ['S1 · M4 ', 'S27 · M5 ', 'S28 · '][numberOf(word) - 40];
      // For "a", `numberOf` gives 40 and thus index 0, the closure at S1; "b" and "c" give the
      // other two. Any further letter has no closure in the list.
      await page.getByRole('link', { name: owner }).click();
      await page.getByTestId('muffe-tile-splice-map').click();
      // The script below reads `location.pathname`, which is only right once the navigation has
      // finished.
      await page.waitForURL(/splice-map$/);
      // Adds the query without loading the page again. `pushState` doesn't fire `popstate` by
      // itself, so the event is sent by hand for listeners to notice the new address.
      await page.evaluate(() => {
        history.pushState(null, '', `${location.pathname}?onlineDetails=1`);
        dispatchEvent(new PopStateEvent('popstate'));
      });
      await press(page, 'Plan bearbeiten');
      await reason(page).fill(`Neue Kabel ${word}`);
      await press(page, 'Änderungen prüfen');
      await page.getByRole('button', { name: 'Änderungen bestätigen' }).waitFor();
    },
    press: (page) => press(page, 'Änderungen bestätigen'),
    expectStored: (page) => expect(page.getByRole('link', { name: 'Revision öffnen' })).toBeVisible(),
  },
  {
    name: 'a technical change applied with its plans',
    changed: 'correction',
    login: 'office',
    address: './cables/Altkabel',
    request: /^POST .*\/technical-changes\/[^/]+\/apply$/,
    blocksNext: true,
    // Prepares a complete change: swap the ends, confirm the orientation, give a role and a
    // reason, check, and let the revisions be prepared. The link then leads to the change's own
    // page, where it has to be checked again before it can be applied.
    async prepare(page, word) {
      await press(page, 'Verbindung korrigieren');
      await press(page, 'Endpunkte A/B tauschen');
      await page.getByLabel('Ich habe Orientierung').check();
      await choose(page, 'Rolle', 'Ankommend');
      await page.getByLabel('Neue Endpunkte ausdrücklich').check();
      await reason(page).fill(`Gedreht ${word}`);
      await press(page, 'Änderungen prüfen');
      await press(page, 'Änderung und Revisionen vorbereiten');
      await page.getByRole('link', { name: 'Technische Änderung öffnen' }).click();
      await press(page, 'Änderungen prüfen');
    },
    press: (page) => press(page, 'Alle Revisionen bestätigen und gemeinsam anwenden'),
    // Looks inside the details only, as the same word may occur elsewhere on the page.
    expectStored: (page) => expect(page.locator('.change-detail').getByText('Angewendet')).toBeVisible(),
  },
  {
    name: 'a changed comment',
    changed: 'fibre',
    login: 'crew1',
    address: './pops/Aue/comments?onlineDetails=1',
    request: /^PATCH .*\/pops\/[^/]+\/comments\/[^/]+$/,
    // Adds a comment of its own first, so that each attempt edits a different one. It starts as
    // 'Tür a' and is changed to 'Tor a', which lets the check tell the edited text from the
    // original.
    async prepare(page, word) {
      await commentText(page).fill(`Tür ${word}`);
      await press(page, 'Kommentar hinzufügen');
      await comment(page, `Tür ${word}`).getByRole('button', { name: 'Bearbeiten' }).click();
      await commentText(page).fill(`Tor ${word}`);
    },
    // Only types into the open editor. Running `prepare` again would add a second comment.
    typeOn: (page, word) => commentText(page).fill(`Tor ${word}`),
    press: save,
    // Exactly one comment may have the new text, so a duplicate fails too. The empty field shows
    // that editing has ended.
    async expectStored(page, word) {
      await expect(comment(page, `Tor ${word}`)).toHaveCount(1);
      await expect(commentText(page)).toHaveValue('');
    },
    expectKept: (page, word) => expect(commentText(page)).toHaveValue(`Tor ${word}`),
  },
  {
    name: 'a new EVS',
    changed: 'fibre',
    login: 'office',
    address: './pops/Aue/evs',
    request: /^POST .*\/pops\/[^/]+\/evs$/,
    open: (page) => unfold(page, 'EVS anlegen'),
    // "a" gives 40, "b" 41 and "c" 42, following the order of letters in `numberOf`.
    prepare: (page, word) => page.getByLabel('EVS-Nummer im Projekt').fill(`${numberOf(word)}`),
    press: save,
    expectStored: (page, word) =>
      expect(page.getByRole('link', { name: `EVS ${numberOf(word)}` })).toBeVisible(),
    expectKept: (page, word) =>
      expect(page.getByLabel('EVS-Nummer im Projekt')).toHaveValue(`${numberOf(word)}`),
  },
  {
    name: 'a new source document',
    changed: 'fibre',
    login: 'office',
    address: './pops/Aue/details',
    request: /^POST .*\/source-documents$/,
    open: (page) => unfold(page, 'Quelldokumente'),
    async prepare(page, word) {
      await page.getByLabel('Dokumenttitel').fill(`Plan ${word}`);
      await page.getByLabel('Dokumentversion').fill('1');
    },
    press: save,
    expectStored: (page) => expect(page.getByText('Änderungen gespeichert.')).toBeVisible(),
    expectKept: (page, word) => expect(page.getByLabel('Dokumenttitel')).toHaveValue(`Plan ${word}`),
  },
  {
    name: 'a new cable',
    changed: 'fibre',
    login: 'office',
    address: './pops/Aue/cables',
    request: /^POST .*\/pops\/[^/]+\/cables$/,
    open: (page) => unfold(page, 'PoP↔Muffe-Kabel anlegen'),
    async prepare(page, word) {
      await choose(page, 'Muffe', 'M3');
      await page.getByLabel('Bezeichnung').fill(`HK ${word}`);
    },
    press: save,
    // A count of one also fails if the cable was created twice.
    expectStored: (page, word) => expect(page.getByRole('link', { name: `HK ${word}` })).toHaveCount(1),
    expectKept: (page, word) => expect(page.getByLabel('Bezeichnung')).toHaveValue(`HK ${word}`),
  },
  {
    name: 'a removed location of a bundle',
    changed: 'fibre',
    login: 'office',
    address: './bundles/MRV',
    request: /^DELETE .*\/locations\/[^/]+$/,
    // Each word removes a different location: "a" gives 40 − 37, so S3, "b" gives S4 and "c" S5.
    press: (page, word) => press(page, `Löschen · S${numberOf(word) - 37}`),
    // Needs the exact name, otherwise S3 would also match S30.
    expectStored: (page, word) =>
      expect(page.getByRole('link', { name: `S${numberOf(word) - 37}`, exact: true })).toHaveCount(0),
  },
  {
    name: 'the name of a tube',
    changed: 'fibre',
    login: 'office',
    address: './cables/Altkabel',
    request: /^PATCH .*\/cables\/[^/]+\/tubes\/[^/]+$/,
    open: (page) => unfold(page, 'HK-Bd 3'),
    prepare: (page, word) => tubeName(page).fill(`Ring ${word}`),
    // Searches within the open section, since other forms on the page may have a button with the
    // same name.
    press: (page) => openTube(page).getByRole('button', { name: 'Speichern' }).click(),
    // Looks for the new name in any summary. `openTube` wouldn't do here, as it goes by the name
    // that has just been replaced.
    expectStored: (page, word) =>
      expect(page.locator('summary').filter({ hasText: `Ring ${word}` })).toBeVisible(),
    expectKept: (page, word) => expect(tubeName(page)).toHaveValue(`Ring ${word}`),
  },
];
