import writeExcelFile from 'write-excel-file/node';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { changeCell } from '../server/project-imports/samples/Concept.ts';
import { soundConcept } from '../server/project-imports/samples/soundConcept.ts';
import { sheetColumns, sheetNames } from '../server/records/sheets.ts';
import { expect, signIn, test } from './road.ts';
import { createProject, importStep, uploadWorkbook } from './uploadWorkbook.ts';

/** A cabinet gets no light, nor the one behind it, a length can mean two, and some cabinets have a sheet of their own. */
function writeWorkbook(): Promise<Buffer> {
  const doubtful = changeCell(soundConcept, 'Cables', 2, 'DesignLengthMeters', '412,375');
  const concept = {
    ...doubtful,
    EVSSpliceMap: doubtful.EVSSpliceMap.map((line) =>
      line[5] === 'K-1' && Number(line[6]) < 3
        ? ['', '', '', '', '', 'K-1', line[6] ?? '', 'RESERVE', '', 'CONFIRMED']
        : line,
    ),
  };
  return writeExcelFile([
    { sheet: 'Deckblatt', data: [['Faserkonzept Lindenhof']] },
    ...sheetNames.map((sheet) => ({
      sheet,
      data: [[...sheetColumns[sheet]], ...concept[sheet].map((line) => [...line])],
    })),
    { sheet: 'KVz BA2', data: [[...sheetColumns.KVz], ['KVz-9', 'KVz 209', 'Lindenweg 90']] },
  ]).toBuffer();
}

test('a length is taken as it was answered, and what would stay dark or unread is told before anybody confirms', {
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
  for (const told of [
    'Das Blatt KVz BA2 ist aufgebaut wie KVz, wurde aber nicht gelesen',
    'Ohne Licht bleibt KVz 201 (VK 201 Bd 1–2): HK 1 HK-Bd 1–2 ist bei PoP-01 nur Reserve',
    'Ohne Licht bleibt KVz 203 (VK 203 Bd 1): HK 1 HK-Bd 1–2 ist bei PoP-01 nur Reserve',
  ]) {
    await expect(warnings.filter({ hasText: told })).toHaveCount(1);
  }
  await expect(button('Weiter')).toBeDisabled();
  await createProject(page);
  const { cables } = findDemoRecord(server.store.records.projects, 'name', 'Lindenhof');
  expect([...cables.values()][0]?.cableNote).toContain('Planlänge: 412 m');
});
