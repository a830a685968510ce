/*
 * Damages a sound workbook with typical slips, uploads it and repairs it using the task cards and
 * what they open. Most repairs run through mend, which opens a card's form, fills it, asks for the
 * preview and hands over to save; save confirms the preview and waits for the card to go. One
 * mistake has no form and is corrected in its workbook row, and another is postponed before it is
 * resolved. At the end, the created project is compared with the one that the sound workbook
 * describes.
 */
import type { Locator } from '@playwright/test';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { type Concept, changeCell } from '../server/project-imports/samples/Concept.ts';
import { soundConcept } from '../server/project-imports/samples/soundConcept.ts';
import { writeWorkbook } from '../server/project-imports/writeWorkbook.ts';
import type { AnyColumn, SheetName } from '../server/records/sheets.ts';
import { describeProject } from './describeProject.ts';
import { choose, expect, signIn, test } from './fixtures.ts';
import { createProject, uploadWorkbook } from './uploadWorkbook.ts';

const { Connections, SpliceMap } = soundConcept;
/** Typical mistakes that planners make in a hurry. */
const mistakes: readonly [sheet: SheetName, row: number, column: AnyColumn, value: string][] = [
  ['KVz', 3, 'Address', ''],
  ['KVz', 4, 'Number', 'KVz 201'],
  ['Muffe', 3, 'MuffeType', 'TRANSIT_1_ZU_1'],
  ['Cables', 2, 'DesignLengthMeters', 'ca. 420'],
  ['Cables', 5, 'RezizCount', '24 Fasern'],
  ['Connections', 4, 'ToId', 'M-9'],
  ['Connections', 3, 'FromId', 'M-2'],
  ['Connections', 3, 'ToId', 'M-1'],
  ['EVSSpliceMap', 11, 'PositionCode', 'A'],
  ['EVSSpliceMap', 11, 'FiberRange', '1–12'],
];
/**
 * The rows are added and removed first, then the single cells are changed one after another on
 * that result. The duplicate goes to the end, so the row numbers used for Connections in the list
 * above stay valid. Those numbers count the heading as row 1: row 3 is the second connection, HK 2
 * from M1 to M2, whose ends two entries swap.
 */
const hurriedConcept = mistakes.reduce<Concept>((concept, mistake) => changeCell(concept, ...mistake), {
  ...soundConcept,
  // A duplicated row.
  Connections: [...Connections, ...Connections.slice(3, 4)],
  // A missing tube.
  SpliceMap: SpliceMap.filter(([muffe, , , , tube]) => muffe !== 'M-1' || tube !== 8),
});

test('ten common mistakes in a workbook can be corrected from the task cards alone', {
  tag: '@project-import',
}, async ({ page, server }) => {
  test.setTimeout(120_000);
  // Without this shorter limit, a step that finds no element would use up the whole time of the
  // test instead of failing at its own line.
  page.setDefaultTimeout(15_000);
  const button = (name: string) => page.getByRole('button', { name });
  const fill = (name: string, text: string) => page.getByRole('textbox', { name, exact: true }).fill(text);
  const editor = page.locator('.import-editor');
  const taskWith = (text: string) => page.locator('.import-tasks > article').filter({ hasText: text });
  const press = (text: string, name: string) => taskWith(text).getByRole('button', { name }).click();

  /** Confirms the preview of a change and checks that its task has disappeared. */
  const save = async (place: Locator, text: string) => {
    // The heading must be awaited first. The isVisible() below doesn't wait, so it would answer
    // false while the preview is still loading and the required checkbox would be skipped.
    await expect(place.getByRole('heading', { name: 'Was sich ändert' })).toBeVisible();
    const overwrite = place.getByRole('checkbox', { name: /bereits bestätigter Zuweisungen/ });
    if (await overwrite.isVisible()) await overwrite.check();
    await place.getByRole('button', { name: 'Bestätigen und speichern' }).click();
    // The text identifies the card here too, so it must not occur in any other card that is still
    // open.
    await expect(taskWith(text)).toHaveCount(0);
  };
  // The form differs from task to task, so the caller passes in the typing. An empty function
  // means that the form is submitted as it opens.
  const mend = async (text: string, open: string, type: () => Promise<unknown>) => {
    await press(text, open);
    await type();
    await editor.getByRole('button', { name: 'Auswirkungen prüfen' }).click();
    await save(editor, text);
  };
  const goBack = async () => {
    await page.getByRole('status').getByRole('button', { name: 'Zurück zur Aufgabe' }).click();
    // The next success message would look the same, so wait until this one has gone.
    await expect(page.locator('.import-outcome-done')).toHaveCount(0);
  };

  await signIn(page, 'office');
  await page.goto('/projects/import');
  await uploadWorkbook(page, await writeWorkbook(hurriedConcept, 'de'));

  await test.step('with forms', async () => {
    await mend('KVz 202 — Adresse fehlt', 'Korrigieren', async () => {
      await fill('Straße *', 'Bahnhofstraße');
      await fill('Hausnummer', '14');
    });
    await mend('„KVz 201“ steht weiter oben', 'Korrigieren', () => fill('Nummer *', 'KVz 203'));
    await mend('TRANSIT_1_ZU_1', 'Korrigieren', () => fill('Typ (optional)', 'TRANSIT_1_TO_1'));
    await mend('ca. 420', 'Kabel prüfen', () => fill('Länge (m)', '420'));
    // The choice is limited to the group of the cable's end, because the object for its start is
    // chosen in the same form.
    await mend('„M-9“ gibt es', 'Kabel prüfen', () =>
      choose(editor.getByRole('group', { name: 'Punkt B (Ende)' }), 'Objekt', 'M3'),
    );
    // Nothing is typed for the duplicated connection or for the swapped ends below. The form has
    // to open with an acceptable correction already in place.
    await mend('hat weiter oben schon eine Verbindung', 'Kabel prüfen', async () => {});
    await mend('Start und Ziel sind vertauscht', 'Kabel prüfen', async () => {});
    // The changed cell put two fibres on position A. Moving this one to B gives the "1A 1B" of VK
    // 202 in the result.
    await mend('EVS-Positionskonflikt (VK 202)', 'EVS zuweisen', () =>
      editor.getByRole('group', { name: 'HK-Bd 2' }).getByLabel('Position').selectOption('B'),
    );
  });

  await test.step('in the row of the workbook, if there is no form', async () => {
    await press('„24 Fasern“', 'Zeile öffnen');
    // The row must be scrolled into view, not merely present in the page, since the user arrives
    // here from a card elsewhere.
    await expect(page.getByText(/^„24 Fasern“ ist keine gültige Faserzahl/)).toBeInViewport();
    await fill('Neuer Wert', '24');
    await button('Speichern und prüfen').click();
    await goBack();
  });

  await test.step('postponed first, then resolved', async () => {
    const loose = 'Nicht zugewiesene Röhrchen';
    await press(loose, 'Zurückstellen');
    await fill('Grund für die Zurückstellung (mind. 3 Zeichen)', 'Planer fragen');
    await button('Zurückstellung speichern').click();
    // Postponing keeps the card and adds the reason to it, so the original text still finds it for
    // the next press.
    await expect(taskWith('Zurückgestellt: Planer fragen')).toBeVisible();
    await press(loose, 'Als lokale Muffen-Reserve (ohne EVS) anlegen');
    // The preview of this fix opens inside the card and not in the editor, so the card itself is
    // passed as the place to confirm.
    await save(taskWith(loose), loose);
  });

  // The fibre range written with a long dash got no step above, so it must not count as a blocking
  // error.
  await expect(page.getByText('Keine blockierenden Fehler.')).toBeVisible();
  await createProject(page);
  // Each repair leaves a trace here: HK 2 runs from M1 to M2 again, HK 3 ends at M3, VK 201
  // appears once despite its duplicated row, and tube 8 of HK 1, whose row was removed, is back as
  // free in M1.
  expect(describeProject(findDemoRecord(server.store.records.projects, 'name', 'Lindenhof'))).toEqual({
    addresses: [
      'Lindenweg 2, Musterstadt',
      'Lindenweg 20, Musterstadt',
      'Ahornweg 1, Musterstadt',
      'Bahnhofstraße 1, Musterstadt',
    ],
    cables: [
      'HK 1 (96) – PoP-01 – M1',
      'HK 2 (48) – M1 – M2',
      'HK 3 (48) – M2 – M3',
      'VK 201 (24) – M1 – KVz 201',
      'VK 202 (24) – PoP-01 – KVz 202',
      'VK 203 (12) – KVz 201 – KVz 203',
    ],
    M1: ['HK 1: 1 2 → VK 201 1 2', 'HK 1: 3 4 5 6 → HK 2 1 2 3 4', 'HK 1: 7 8 → frei'],
    M2: ['HK 2: 1 2 3 4 → HK 3 1 2 3 4'],
    M3: ['HK 3: 1 → HA: Ahornweg 3', 'HK 3: 2 → HA: Ahornweg 5', 'HK 3: 3 4 → frei'],
    'PoP-01': [
      'HK 1: 1 2 3 4 5 6 → EVS 1 1A 1B 2A 2B 3A 3B',
      'VK 202: 1 2 → EVS 2 1A 1B',
      'HK 1: 7 8 → frei',
    ],
  });
});
