import writeExcelFile from 'write-excel-file/node';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { changeCell } from '../server/project-imports/samples/Concept.ts';
import { soundConcept } from '../server/project-imports/samples/soundConcept.ts';
import { sheetColumns, sheetNames } from '../server/records/sheets.ts';
import { expect, signIn, test } from './fixtures.ts';
import { createProject, importStep, uploadWorkbook } from './uploadWorkbook.ts';

/** Writes a workbook with an ambiguous length, and with an additional sheet for some cabinets. */
function writeWorkbook(): Promise<Buffer> {
  const concept = changeCell(soundConcept, 'Cables', 2, 'DesignLengthMeters', '412,375');
  return writeExcelFile([
    { sheet: 'Deckblatt', data: [['Faserkonzept Lindenhof']] },
    ...sheetNames.map((sheet) => ({
      sheet,
      data: [[...sheetColumns[sheet]], ...concept[sheet].map((line) => [...line])],
    })),
    { sheet: 'KVz BA2', data: [[...sheetColumns.KVz], ['KVz-9', 'KVz 209', 'Lindenweg 90']] },
  ]).toBuffer();
}

test('an ambiguous length is stored as the user has clarified it, and an unread sheet is reported before the confirmation', {
  tag: '@project-import',
}, async ({ page, server }) => {
  const button = (name: string) => page.getByRole('button', { name });
  await signIn(page, 'office');
  await page.goto('/projects/import');
  await uploadWorkbook(page, await writeWorkbook());
  await button('Kabel prüfen').click();
  await page.getByRole('textbox', { name: 'Länge (m)' }).fill('412.375');
  await button('412,375 m').click();
  await button('Auswirkungen prüfen').click();
  await button('Bestätigen und speichern').click();
  await expect(page.getByText('Keine blockierenden Fehler.')).toBeVisible();

  await importStep(page, 'Prüfung & Diff').click();
  const heading = page.getByRole('heading', { name: /^Warnungen/ });
  const warnings = page.locator('section.panel', { has: heading }).getByRole('listitem');
  const told = 'Das Blatt KVz BA2 ist aufgebaut wie KVz, wurde aber nicht gelesen';
  await expect(warnings.filter({ hasText: told })).toHaveCount(1);
  await expect(button('Weiter')).toBeDisabled();
  await createProject(page);
  const { cables } = findDemoRecord(server.store.records.projects, 'name', 'Lindenhof');
  expect([...cables.values()][0]?.cableNote).toContain('Planlänge: 412 m');
});
