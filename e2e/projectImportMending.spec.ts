/*
 * Takes a workbook full of errors through every way of correcting it, first in the technical
 * diagnosis and then on the task cards, until nothing blocks the import. The steps build on each
 * other, since rows added or conflicts resolved early change which cards are left later. The
 * corrected file is downloaded before the project is created, the project is compared with the
 * intended one, and the file is uploaded again to show that it needs no more corrections. A
 * second, short test covers a workbook with two POPs, which stays blocked.
 */
import { readFile } from 'node:fs/promises';
import type { Locator } from '@playwright/test';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { faultyConcept } from '../server/project-imports/samples/faultyConcept.ts';
import { twoPopsConcept } from '../server/project-imports/samples/twoPopsConcept.ts';
import { writeWorkbook } from '../server/project-imports/writeWorkbook.ts';
import { describeProject } from './describeProject.ts';
import { choose, expect, signIn, test } from './fixtures.ts';
import { createProject, importStep, uploadWorkbook } from './uploadWorkbook.ts';

test('a faulty workbook can be corrected in the browser, and then creates the intended project', {
  tag: '@project-import',
}, async ({ page, server }) => {
  // One long test shares a single import among all its steps, hence the generous total. The limit
  // below makes a single stuck action fail much earlier.
  test.setTimeout(150_000);
  page.setDefaultTimeout(15_000);
  await page.setViewportSize({ width: 1440, height: 900 });
  const button = (name: string) => page.getByRole('button', { name });
  const fill = (name: string, text: string) => page.getByRole('textbox', { name, exact: true }).fill(text);
  const tasks = page.locator('.import-tasks');
  const editor = page.locator('.import-editor');
  // Finds a card by its heading, not by any text in it, because cards may mention the same cables
  // in their descriptions. The title may be just a part of the heading.
  const taskOf = (title: string) =>
    tasks.getByRole('article').filter({ has: page.getByRole('heading', { name: title }) });
  // Finds the group of issues of one kind in the diagnosis, which has to be open before its
  // buttons can be clicked.
  const issuesOf = (kind: string) =>
    page.locator('.import-issue-list details').filter({ has: page.locator('summary', { hasText: kind }) });

  await signIn(page, 'office');
  await page.getByRole('link', { name: 'Excel-Import' }).click();
  await uploadWorkbook(page, await writeWorkbook(faultyConcept, 'de'));
  await page.locator('summary', { hasText: 'Technische Diagnose' }).click();

  await test.step('correcting a cell also completes its task', async () => {
    // Making sure that the card is there first gives the count of zero below its meaning.
    // Otherwise a misspelt title would pass too.
    await expect(taskOf('Ungültige Kabelmerkmale (VK 401)')).toHaveCount(1);
    await issuesOf('Unbekannte Mikrorohr-Farbe').getByRole('button', { name: 'Zeile öffnen' }).click();
    await fill('Neuer Wert', 'gelb');
    await button('Speichern und prüfen').click();
    await expect(page.getByText('Änderung gespeichert. Prüfung aktualisiert.')).toBeVisible();
    await expect(taskOf('Ungültige Kabelmerkmale (VK 401)')).toHaveCount(0);
  });

  await test.step('rows that only need a confirmation are confirmed together', async () => {
    // The same locator serves the whole step. It is evaluated anew at each use, so it finds
    // nothing once the group has been dealt with.
    const waiting = issuesOf('Spleißzeile muss geprüft werden');
    // The number of rows is part of the button's name, so the test also fails if the check reports
    // more or fewer than five.
    await waiting.getByRole('button', { name: 'Alle 5 Zeilen gemeinsam bestätigen' }).click();
    await waiting.getByRole('textbox').fill('Mit dem Planer durchgesehen');
    await waiting.getByRole('button', { name: '5 Zeilen auf CONFIRMED setzen' }).click();
    await expect(waiting).toHaveCount(0);
    // The diagnosis and the task cards show the same findings, so confirming the rows in one must
    // clear the card in the other.
    await expect(taskOf('Bestätigung der Transit-Spleiße erforderlich')).toHaveCount(0);
  });

  await test.step('a missing row is added once despite a lost answer, and an unnecessary one is removed again', async () => {
    await page.getByRole('combobox', { name: 'Blatt', exact: true }).selectOption('Schacht');
    const add = async (id: string) => {
      await page.getByRole('button', { name: 'Fehlende Zeile hinzufügen', exact: true }).click();
      await fill('A · SchachtId', id);
      // Builds the number from the id: "S-4" becomes "S-404", and "S-6" becomes "S-406".
      await fill('B · Number', id.replace('S-', 'S-40'));
      await fill('C · Address', 'Kirchgasse 9');
      await fill('D · City', 'Musterstadt');
      await fill('Grund für das Hinzufügen', 'Fehlt im Blatt');
      await button('Speichern und prüfen').click();
      await expect(page.getByText('Zeile gespeichert, Import erneut geprüft.')).toBeVisible();
    };
    // The "$" limits the fault to adding a row; the address for removing one goes on after
    // "excel-added-row" and isn't affected. It must be set up before the first call of add, which
    // has to report success all the same.
    server.testControls.injectFault({
      method: 'POST',
      path: '/excel-added-row$',
      what: { type: 'LOSE_ANSWER' },
    });
    await add('S-4');
    await add('S-6');
    const added = page
      .locator('.import-source-rows details')
      .filter({ hasText: 'Vom Administrator hinzugefügt' });
    // Two calls must give two rows. If the request with the lost answer had been carried out
    // twice, there would be three.
    await expect(added).toHaveCount(2);
    // Each row is collapsed, and its button can't be clicked until the summary has been opened.
    await added.last().locator('summary').click();
    await added.last().getByRole('button', { name: 'Hinzugefügte Zeile entfernen' }).click();
    await expect(added).toHaveCount(1);
  });

  await test.step('a conflict is resolved by moving the splice to a free position', async () => {
    const conflict = page.locator('.import-conflict').filter({ hasText: 'Doppelter EVS-Steckplatz' });
    await conflict.getByRole('button', { name: 'EVS-Zuordnung bearbeiten' }).click();
    // The chosen slot appears in the result as "3B", the last of the positions "1A 1B 2A 2B 3A 3B"
    // that HK 1 takes in EVS 1.
    await choose(conflict, 'Freier EVS-Steckplatz', 'EVS 1 · C3 · Pos. B');
    await conflict.getByRole('textbox', { name: 'Begründung' }).fill('Daneben ist frei');
    await conflict.getByRole('button', { name: 'Entscheidung speichern' }).click();
    await expect(conflict).toHaveCount(0);
    // Only the clash is settled. HK 1 has another card, which asks to confirm its EVS positions,
    // and that one is handled further below.
    await expect(taskOf('EVS-Positionskonflikt (HK 1)')).toHaveCount(0);
  });
  // The same summary opens and closes the diagnosis. It was opened before the first step, is
  // closed here for the work on the cards, and is opened again before the download.
  await page.locator('summary', { hasText: 'Technische Diagnose' }).click();

  /** Confirms the preview of a change, and also that it changes confirmed splices if the preview asks for that. */
  const save = async (place: Locator) => {
    // Has to come before the isVisible() below, which looks once and doesn't wait.
    await expect(place.getByRole('heading', { name: 'Was sich ändert' })).toBeVisible();
    const overwrite = place.getByRole('checkbox', { name: /bereits bestätigter Zuweisungen/ });
    if (await overwrite.isVisible()) await overwrite.check();
    await place.getByRole('button', { name: 'Bestätigen und speichern' }).click();
  };
  // For fixes that need no input: the button in the card leads straight to a preview inside the
  // same card.
  const settle = async (title: string, fix: string) => {
    await taskOf(title).getByRole('button', { name: fix }).click();
    await save(taskOf(title));
    await expect(taskOf(title)).toHaveCount(0);
  };
  // For fixes made in the editor, where the preview appears too. The callback must leave the
  // editor showing that preview, so forms end with check(), while the two callbacks that press a
  // splice button get there without it.
  const mend = async (title: string, open: string, type: () => Promise<void>) => {
    await taskOf(title).getByRole('button', { name: open }).click();
    await type();
    await save(editor);
    await expect(taskOf(title)).toHaveCount(0);
  };
  const check = () => editor.getByRole('button', { name: 'Auswirkungen prüfen' }).click();

  await test.step('forms correct the POP, a missing cable end, a distribution, unassigned tubes and an address', async () => {
    await mend('Startpunkt der Hauptleitung nicht bestimmt', 'PoP / MFG festlegen', async () => {
      await fill('Adresse *', 'Bahnhofstraße 1');
      await check();
    });
    await mend('Anschlusspunkt von Kabel VK 404 fehlt', 'Kabel prüfen', async () => {
      await choose(editor.getByRole('group', { name: 'Punkt B (Ende)' }), 'Objekt', 'KVz 404');
      await check();
    });
    await mend('EVS-Positionen nicht zugewiesen (HK 4)', 'EVS zuweisen', async () => {
      await editor.getByRole('button', { name: 'Verteilung vorschlagen' }).click();
      // The suggestion fills in the form after the click. Waiting for EVS 4 makes sure that
      // check() previews the suggested values and not the earlier ones. The result then shows
      // tubes 1 to 4 of HK 4 on "1A 1B 2A 2B".
      await expect(editor.getByRole('group', { name: 'HK-Bd 4' }).getByLabel('EVS')).toHaveValue('4');
      await check();
    });
    await mend('Nicht zugewiesene Röhrchen in Muffe S-401 · M1', 'Spleiß in der Muffe zuweisen', () =>
      editor.getByRole('button', { name: 'Als lokale Muffen-Reserve (ohne EVS) anlegen (2)' }).click(),
    );
    await mend('S-403 — Adresse fehlt', 'Korrigieren', async () => {
      await fill('Straße *', 'Lerchenweg');
      await fill('Hausnummer', '1');
      await check();
    });
  });

  await test.step('all other tasks take one click each, and one of them is undone and repeated', async () => {
    await settle('Unbestätigte Reserveröhrchen', 'Als lokale Muffen-Reserve ohne EVS behalten');
    // Too many tubes for a cable can be solved in two ways. VK 402 keeps its 24 fibres and its
    // tubes are renumbered to 1 and 2, whereas VK 405 really uses tubes 1 to 3 and is raised to
    // 36, twelve for each tube.
    await settle('Kabelkapazität überschritten: VK 402', 'Kabelröhrchen ab 1 neu nummerieren');
    await settle('Kabelkapazität überschritten: VK 405', 'Kabelkapazität erhöhen (36 Fs)');
    await settle('KVz 401 — Abweichung Kopfzeile', 'Bestätigen (Werte aus Spleißplan behalten)');
    await settle('Bestätigung der EVS-Positionen erforderlich (HK 1)', 'Wie in Datei bestätigen');
    await settle('Lokale Faserzählung auf Kassetten 2/3', 'Faserzählung normalisieren');
    await settle('Direkte Hausanschluss-Verteilung', 'Aus Muffen-Spleißen ausschließen');
    // Undoes the latest change, whichever it was, so it has to follow directly after the fix that
    // is meant. Settling the same card again works only if the undo has brought it back.
    await button('Letzte Änderung rückgängig machen').click();
    await settle('Direkte Hausanschluss-Verteilung', 'Aus Muffen-Spleißen ausschließen');
    // This short title matches any heading that contains "HK 2". The click needs exactly one
    // match, so other cards about this cable must be gone by now.
    await settle('HK 2', 'Wie in Datei bestätigen');
    await mend('S-404 · M4', 'Spleiße prüfen', () =>
      editor.getByRole('button', { name: 'Ausgewählte prüfen & bestätigen (1)' }).click(),
    );
    await expect(page.getByText('Keine blockierenden Fehler.')).toBeVisible();
  });

  await page.locator('summary', { hasText: 'Technische Diagnose' }).click();
  await expect(page.getByText('Alle Konflikte sind gelöst.')).toBeVisible();
  // The file must be downloaded even if the browser could share it.
  await page.evaluate(() => Object.assign(navigator, { canShare: () => true, share: async () => {} }));
  // Starts waiting before the click, because a download that began earlier than the wait would be
  // missed.
  const [download] = await Promise.all([
    page.waitForEvent('download'),
    button('Korrigierte Excel-Datei herunterladen').click(),
  ]);
  // Keeps the content in memory for the second upload at the end of the test.
  const mended = await readFile(await download.path());

  await createProject(page);
  const project = findDemoRecord(server.store.records.projects, 'name', 'Ulmenhof');
  // The corrections can be followed here: Lerchenweg 1 comes from the address form, Kirchgasse 9
  // appears once because one of the two added rows was removed, and VK 404 has regained its end at
  // KVz 404.
  expect(describeProject(project)).toEqual({
    addresses: [
      'Ulmenallee 3, Musterstadt',
      'Ulmenallee 21, Musterstadt',
      'Lerchenweg 1, Musterstadt',
      'Kirchgasse 9, Musterstadt',
      'Bahnhofstraße 1, Musterstadt',
    ],
    cables: [
      'HK 1 (144) – PoP-04 – M1',
      'HK 2 (72) – M1 – M2',
      'HK 3 (72) – M2 – M3',
      'VK 401 (24) – M1 – KVz 401',
      'VK 402 (24) – PoP-04 – KVz 402',
      'VK 403 (48) – M4 – KVz 403',
      'HK 4 (72) – PoP-04 – M4',
      'VK 404 (12) – KVz 401 – KVz 404',
      'VK 405 (36) – PoP-04 – KVz 405',
    ],
    M1: ['HK 1: 1 2 → VK 401 1 2', 'HK 1: 3 4 5 6 7 8 → HK 2 1 2 3 4 5 6', 'HK 1: 9 10 11 12 → frei'],
    M2: ['HK 2: 1 2 3 4 5 6 → HK 3 1 2 3 4 5 6'],
    M3: [
      'HK 3: 1 → HA: Lerchenweg 3',
      'HK 3: 2 → HA: Lerchenweg 5',
      'HK 3: 3 → HA: Lerchenweg 7',
      'HK 3: 4 → HA: Lerchenweg 9',
      'HK 3: 5 6 → frei',
    ],
    M4: ['HK 4: 1 2 3 4 → VK 403 1 2 3 4', 'HK 4: 5 → Reserve laut Auftraggeber', 'HK 4: 6 → frei'],
    'PoP-04': [
      'HK 1: 1 2 3 4 5 6 → EVS 1 1A 1B 2A 2B 3A 3B',
      'HK 1: 7 8 → EVS 2 1A 1B',
      'VK 402: 1 2 → EVS 2 2A 2B',
      'HK 4: 1 2 3 4 → EVS 4 1A 1B 2A 2B',
      'VK 405: 1 2 3 → EVS 3 1A 1B 2A',
      'HK 1: 9 10 11 12 → frei',
      'HK 4: 5 6 → frei',
    ],
  });

  // The downloaded file must carry everything that was decided in the browser, including
  // confirmations and the added row. As a new import it therefore starts with no tasks at all.
  await page.goto('/projects/import');
  await uploadWorkbook(page, mended);
  await expect(page.getByText('Keine blockierenden Fehler.')).toBeVisible();
  await expect(page.getByRole('tab', { name: 'Prüfaufgaben (0)' })).toBeVisible();
});

test('a workbook with two POPs can’t be imported, and the reason is shown', {
  tag: '@project-import',
}, async ({ page }) => {
  await signIn(page, 'office');
  await page.goto('/projects/import');
  await uploadWorkbook(page, await writeWorkbook(twoPopsConcept, 'de'));
  await expect(page.getByRole('heading', { name: 'Mehrere PoP / MFG erkannt (2)' })).toBeVisible();
  await page.locator('summary', { hasText: 'Technische Diagnose' }).click();
  await expect(page.getByText('Import blockiert: Mehrere PoP erkannt')).toBeVisible();
  // The step can still be opened although the import is blocked, but the way forward from it is
  // closed.
  await importStep(page, 'Prüfung & Diff').click();
  await expect(page.getByText('Import ist blockiert')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Weiter' })).toBeDisabled();
});
