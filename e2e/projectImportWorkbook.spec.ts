import { readFile } from 'node:fs/promises';
import readExcelFile from 'read-excel-file/node';
import writeExcelFile from 'write-excel-file/node';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import type { Concept } from '../server/project-imports/samples/Concept.ts';
import { conceptWithMistakes, mistakes } from '../server/project-imports/samples/fiveMistakes.ts';
import { soundConcept } from '../server/project-imports/samples/soundConcept.ts';
import { found } from '../server/Refusal.ts';
import { sheetColumns, sheetNames } from '../server/records/sheets.ts';
import { expect, goOffline, signIn, test } from './fixtures.ts';
import { importStep, uploadWorkbook } from './uploadWorkbook.ts';

test.use({ serviceWorkers: 'allow' });

test('a workbook with mistakes is refused with the place of each, and the correct one creates a project for crews', {
  tag: '@project-import',
}, async ({ page, browser, baseURL, server }) => {
  test.setTimeout(240_000);
  const button = (name: string) => page.getByRole('button', { name });
  await signIn(page, 'office');
  await page.getByRole('link', { name: 'Excel-Import' }).click();
  const [download] = await Promise.all([
    page.waitForEvent('download'),
    button('Excel-Vorlage herunterladen').click(),
  ]);
  const template = await readFile(await download.path());

  await uploadWorkbook(page, await fillIn(template, conceptWithMistakes));
  await importStep(page, 'Prüfung & Diff').click();
  const heading = page.getByRole('heading', { name: 'Blockierende Fehler' });
  const errors = page.locator('section.panel', { has: heading }).getByRole('listitem');
  for (const [sheet, row, column] of mistakes) {
    const place = `Blatt ${sheet}, Zeile ${row}, ${column}`;
    await expect(errors.filter({ hasText: place })).toHaveCount(1);
  }
  await expect(errors).toHaveCount(mistakes.length);
  await expect(page.getByText('Import ist blockiert')).toBeVisible();
  await expect(button('Weiter')).toBeDisabled();

  await importStep(page, 'Upload').click();
  await uploadWorkbook(page, await fillIn(template, soundConcept));
  await importStep(page, 'Prüfung & Diff').click();
  await page.getByRole('checkbox', { name: /Warnungen geprüft/ }).check();
  await button('Weiter').click();
  await button('Import freigeben').click();
  server.testControls.injectFault({ method: 'POST', path: '/apply$', what: { type: 'LOSE_ANSWER' } });
  await button('Projekt erstellen').click();
  await expect(page.getByRole('heading', { name: 'Projekt erfolgreich erstellt' })).toBeVisible();
  await page.getByRole('link', { name: 'Projekt öffnen' }).click();
  await expect(page.getByRole('heading', { name: 'Lindenhof' })).toBeVisible();

  const project = findDemoRecord(server.store.records.projects, 'name', 'Lindenhof');
  const muffe = findDemoRecord(project.muffen, 'designation', 'M2');
  const pop = findDemoRecord(project.pops, 'designation', 'PoP-01');
  const atMuffe = `/projects/${project.id}/muffen/${muffe.id}/splice-map`;
  const atPop = `/projects/${project.id}/pops/${pop.id}/splice-plan`;
  const popPlan = await page.context().newPage();
  await popPlan.goto(`${atPop}?onlineDetails=1`);
  await expect(popPlan.getByText('Spleißfortschritt · 0 / 8')).toBeVisible();
  await page.goto(`${atMuffe}?onlineDetails=1`);
  await expect(page.getByText('Spleißfortschritt · 0 / 4')).toBeVisible();

  const onSite = await browser.newContext({ baseURL, viewport: { width: 390, height: 844 }, hasTouch: true });
  const device = await onSite.newPage();
  await signIn(device, 'crew1');
  await goOffline(device);
  await device.goto(atMuffe);
  const open = device.getByRole('button', { name: 'Spleiß markieren' });
  await expect(open).toHaveCount(4);
  await open.first().tap();
  await expect(open).toHaveCount(3);
  await device.goto(atPop);
  await device.getByRole('button', { name: /^EVS 1 / }).tap();
  // This splice doesn't depend on a cabinet, since its fibres lead to the houses.
  await device.getByRole('button', { name: 'HK-Bd 3' }).tap();
  await device.getByRole('button', { name: 'Ausführung lokal erfassen' }).tap();
  await device.getByRole('dialog').getByRole('button', { name: 'Ausführung lokal erfassen' }).tap();
  await expect(device.getByText('Wartet auf Synchronisation')).toBeVisible();
  await onSite.setOffline(false);
  await expect(page.getByText('Spleißfortschritt · 1 / 4')).toBeVisible({ timeout: 60_000 });
  await expect(popPlan.getByText('Spleißfortschritt · 1 / 8')).toBeVisible({ timeout: 60_000 });
});

/** Writes a concept below the headers of the template. */
async function fillIn(template: Buffer, concept: Concept): Promise<Buffer> {
  const sheets = (await readExcelFile(template)).map(({ sheet, data: [headers = []] }) => {
    const name = found(sheetNames.find((known) => known === sheet));
    const columns: readonly unknown[] = sheetColumns[name];
    const lines = concept[name].map((line) => headers.map((header) => line[columns.indexOf(header)] ?? null));
    return { sheet, data: [headers.map(String), ...lines] };
  });
  return writeExcelFile(sheets).toBuffer();
}
