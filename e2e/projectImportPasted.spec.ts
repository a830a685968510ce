/*
 * Corrects a workbook whose cells were pasted from different sources, so that dates, ambiguous
 * numbers and totals stand where single values belong. The file is changed once before the upload,
 * by taking a row out of its XML. Most errors are then mended in forms, and the house counts in
 * their workbook rows. The test ends by comparing the numbers, notes and planned lengths of the
 * created project.
 */
import { readFileSync } from 'node:fs';
import type { Locator } from '@playwright/test';
import { strFromU8, strToU8, unzipSync, zipSync } from 'fflate';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { expect, signIn, test } from './fixtures.ts';
import { createProject, uploadWorkbook } from './uploadWorkbook.ts';

/** Reads the example workbook and removes the row of totals below the cabinets, as its author would have to. */
function readPasted(): Buffer {
  // A workbook is a zip archive of XML files. The sheet is taken out and all other entries are
  // packed again as they were.
  const { 'xl/worksheets/sheet4.xml': cabinets = new Uint8Array(), ...others } = unzipSync(
    readFileSync('server/requests/workbooks/pastedTogether.xlsx'),
  );
  // The "?" stops the match at the first closing tag, because a greedy match would also remove
  // every row after the fifth. The pattern expects the row on one line and with no other
  // attribute; otherwise nothing would be removed.
  const left = strFromU8(cabinets).replace(/<row r="5">.*?<\/row>/, '');
  return Buffer.from(zipSync({ ...others, 'xl/worksheets/sheet4.xml': strToU8(left) }));
}

test('a workbook pasted together from letters and spreadsheets can be corrected from the task cards alone', {
  tag: '@project-import',
}, async ({ page, server }) => {
  page.setDefaultTimeout(15_000);
  const button = (name: string) => page.getByRole('button', { name });
  const fill = (name: string, text: string) => page.getByRole('textbox', { name, exact: true }).fill(text);
  const editor = page.locator('.import-editor');
  // Several cards can contain the same text, so the first is used. The count of zero in mend is
  // reached only when none is left.
  const taskWith = (text: string) =>
    page.locator('.import-tasks > article').filter({ hasText: text }).first();
  const press = (task: Locator, name: string) => task.getByRole('button', { name, exact: true }).click();
  const goBack = () => page.getByRole('status').getByRole('button', { name: 'Zurück zur Aufgabe' }).click();
  const mend = async (text: string, open: string, field: string, value: string) => {
    await press(taskWith(text), open);
    await fill(field, value);
    await button('Auswirkungen prüfen').click();
    await editor.getByRole('button', { name: 'Bestätigen und speichern' }).click();
    await expect(taskWith(text)).toHaveCount(0);
  };

  await signIn(page, 'office');
  await page.goto('/projects/import');
  await uploadWorkbook(page, readPasted());

  // Spreadsheets like to turn an entry such as "1-2" into a date, so the number has to be typed
  // again.
  await mend('Zeile 4, Number: Hier steht ein Datum', 'Korrigieren', 'Nummer *', '1-2');
  await mend('„1,420“ kann 1420 oder 1,42 heißen', 'Kabel prüfen', 'Länge (m)', '1420');
  // 413 is the total of two cables, found in both rows. It is split into 200 here and 213 in the
  // next line.
  await mend('Zeile 3, DesignLengthMeters: „413“', 'Kabel prüfen', 'Länge (m)', '200');
  await mend('Zeile 4, DesignLengthMeters: „413“', 'Kabel prüfen', 'Länge (m)', '213');
  // Both cabinets show the total 7. The first round corrects the first card to 4, which makes the
  // same text find the other card, and that one gets the remaining 3.
  for (const houses of ['4', '3']) {
    await press(taskWith('HaCount: „7“'), 'Zeile öffnen');
    await fill('Neuer Wert', houses);
    await button('Speichern und prüfen').click();
    await goBack();
  }
  await expect(page.getByText('Keine blockierenden Fehler.')).toBeVisible();

  await createProject(page);
  const { kvz, cables } = findDemoRecord(server.store.records.projects, 'name', 'Eschenhof');
  expect([...kvz.values()].map(({ number, address, note }) => [number, address, note])).toEqual([
    ['KVz 801', 'Eschenweg 8, Musterstadt', 'HA: 4 · WE: 12'],
    ['KVz 802', 'Grüner Weg 4, Musterstadt', 'HA: 3 · WE: 9'],
    ['1-2', 'Eschenweg 30, Musterstadt', 'HA: 5 · WE: 8'],
  ]);
  // Cuts each note down to the part about the planned length. The first must be 1420 m, not 1.42
  // m, as the ambiguous "1,420" was settled above.
  expect([...cables.values()].map(({ cableNote }) => /Planlänge.*/.exec(cableNote ?? '')?.[0])).toEqual([
    'Planlänge: 1420 m',
    'Planlänge: 200 m',
    'Planlänge: 213 m',
    'Planlänge: 101 m',
  ]);
});
