/*
 * Lists writes that the office makes on document and planning pages, as data for browser tests:
 * where each one starts, which request it sends, how it is made and how its outcome shows.
 * Importing the module touches no page; everything happens in callbacks that receive a Playwright
 * page. `open` brings up the form, `prepare` fills it and `press` sends it, so they depend on that
 * order. `expectStored` then looks for a success, `expectKept` for input that is still in the
 * form. Callbacks of an entry share nothing but the page and `word`, which must stay the same
 * throughout.
 */
import type { Page } from '@playwright/test';
import { choose, expect } from '../fixtures.ts';
import type { OnlineWrite } from './OnlineWrite.ts';

const PLAN = '/projects/Birkenpark/documents/C';
/**
 * Without `exact`, Playwright accepts part of a name in any case, so 'Bearbeiten' would also find
 * 'Eintrag bearbeiten'. A regular expression ignores `exact`.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const written = (page: Page, word: string) => page.locator('main .written').filter({ hasText: word });
/**
 * Takes the last match in page order if the label occurs more than once. Filling and checking both
 * go through here, so they reach the same field.
 */
const reason = (page: Page) => page.getByLabel('Prüfkommentar / Begründung').last();

/** For each last letter of `word`, an EVS whose occupancy hasn't been confirmed yet. */
const openUnits: Readonly<Record<string, string>> = { a: 'EVS 3 ', b: 'EVS 4 ', c: 'EVS 81 ' };
/**
 * A word ending in "b" gives the item with 'EVS 4', both for the click and for the check
 * afterwards. Last letters other than a, b and c fall back to the first item that mentions an EVS.
 */
const unitOf = (page: Page, word: string) =>
  page
    .getByRole('listitem')
    .filter({ hasText: openUnits[word.slice(-1)] ?? 'EVS' })
    .first();

export const documentWrites: readonly OnlineWrite[] = [
  {
    name: 'the description of a document',
    changed: 'document',
    login: 'office',
    address: './documents/v2',
    request: /^PATCH .*\/documents\/[^/]+$/,
    open: (page) => button(page, 'Dokumentdaten bearbeiten').click(),
    prepare: (page, word) => page.getByLabel('Beschreibung').fill(word),
    press: (page) => button(page, 'Speichern').click(),
    expectStored: (page, word) => expect(written(page, word)).toBeVisible(),
    expectKept: (page, word) => expect(page.getByLabel('Beschreibung')).toHaveValue(word),
  },
  {
    name: 'a connection found by an analysis',
    changed: 'recognition',
    login: 'office',
    address: `${PLAN}?tab=analysis`,
    request: /^PATCH .*\/edges\/[^/]+$/,
    async open(page) {
      await button(page, 'Vorläufige Verbindungen').click();
      await page.locator('.review-rows button[aria-expanded]').first().click();
      await button(page, 'Bearbeiten').click();
    },
    prepare: (page, word) => page.getByLabel('Grund der Korrektur').fill(word),
    press: (page) => button(page, 'Speichern').click(),
    // Doesn't search for `word`: the sign of success is that the button which `open` clicked last
    // is shown again.
    expectStored: (page) => expect(button(page, 'Bearbeiten')).toBeVisible(),
    expectKept: (page, word) => expect(page.getByLabel('Grund der Korrektur')).toHaveValue(word),
  },
  {
    name: 'a reference value that the office has read in a document',
    changed: 'reference',
    login: 'office',
    address: `${PLAN}?tab=reference`,
    request: /^PATCH .*\/reference\/records\/[^/]+$/,
    open: (page) => button(page, 'Eintrag bearbeiten').first().click(),
    prepare: (page, word) => page.getByLabel('Originalwert aus dem PDF').fill(word),
    press: (page) => button(page, 'Speichern').click(),
    expectStored: (page, word) => expect(written(page, word)).toBeVisible(),
    expectKept: (page, word) => expect(page.getByLabel('Originalwert aus dem PDF')).toHaveValue(word),
  },
  {
    name: 'a decision on a derived connection',
    changed: 'derivedTopology',
    login: 'office',
    address: `${PLAN}?tab=topology`,
    request: /^PATCH .*\/topology\/[^/]+$/,
    async open(page) {
      await page.locator('.review-rows button[aria-expanded]').first().click();
      await button(page, 'Verbindung prüfen').click();
    },
    prepare: (page, word) => reason(page).fill(word),
    press: (page) => button(page, 'Speichern').click(),
    expectStored: (page, word) => expect(written(page, word)).toBeVisible(),
    expectKept: (page, word) => expect(reason(page)).toHaveValue(word),
  },
  {
    name: 'a confirmed object of a document import',
    changed: 'importApplication',
    login: 'office',
    address: `${PLAN}?tab=import`,
    request: /^PATCH .*\/import-applications\/[^/]+\/items$/,
    takesLong: true,
    async open(page) {
      await button(page, 'Dokument öffnen').first().click();
      await page.locator('.import-item button[aria-expanded]').first().click();
    },
    // Only the note carries `word`, so `expectKept` looks there. The reason is the same text for
    // every attempt.
    async prepare(page, word) {
      await page.getByLabel('Notiz').fill(word);
      await reason(page).fill('Im Plan gesehen');
    },
    press: (page) => button(page, 'Geprüften Vorschlag bestätigen').click(),
    // Success shows as the absence of the button that `press` clicked.
    expectStored: (page) => expect(button(page, 'Geprüften Vorschlag bestätigen')).toHaveCount(0),
    expectKept: (page, word) => expect(page.getByLabel('Notiz')).toHaveValue(word),
  },
  {
    name: 'the confirmed occupancy of an EVS',
    changed: 'everything',
    login: 'office',
    address: '/projects/Birkenpark/planning?part=PoP',
    request: /^POST .*\/confirm-occupancy$/,
    prepare: (page, word) => reason(page).fill(word),
    press: (page, word) =>
      unitOf(page, word)
        .getByRole('button', { name: /^Tatsächliche Belegung/ })
        .click(),
    expectStored: (page, word) => expect(unitOf(page, word)).toContainText('Belegung geprüft'),
    expectKept: (page, word) => expect(reason(page)).toHaveValue(word),
  },
  {
    name: 'the preview of splice proposals',
    changed: 'preview',
    login: 'office',
    address: '/projects/Birkenpark/planning',
    request: /^POST .*\/planning\/preview$/,
    takesLong: true,
    isRepeated: true,
    // Ignores `word`: each attempt asks for the same preview, and a link is the only thing
    // checked.
    async prepare(page) {
      await choose(page, 'Physischer Eigentümer', 'M31');
      await choose(page, 'Geprüfter Import', 'Ausbau Süd');
    },
    press: (page) => button(page, 'Planungsvorschau').click(),
    expectStored: (page) =>
      expect(page.getByRole('link', { name: 'Im Faserkonzept anzeigen' })).toBeVisible(),
  },
];
