import readExcelFile from 'read-excel-file/node';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { TestClient } from '../server/TestClient.ts';
import { MaterialsSummary } from '../src/core/contracts/materials.ts';
import { expect, signIn, test } from './fixtures.ts';
import { countCassettes, readCable, tickEverything } from './workAtCabinet.ts';

test.use({ hasTouch: true });

test('a drum is registered once despite a lost answer, and stock and report show how much cable a crew has used', {
  tag: '@admin',
}, async ({ page, browser, server }) => {
  test.setTimeout(180_000);
  await signIn(page, 'office');
  await page.goto('/materials');
  await page.getByRole('button', { name: 'Kabeltrommel hinzufügen' }).click();
  await page.getByLabel('Trommel-Nr.').fill(' DR-288-77 ');
  await page.getByLabel('Anfangslänge (m)').fill('1200');
  server.testControls.injectFault({
    method: 'POST',
    path: '/materials/drums$',
    what: { type: 'LOSE_ANSWER' },
  });
  await page.getByRole('button', { name: 'Speichern' }).click();
  await expect(page.getByText('Änderungen gespeichert.')).toBeVisible();
  const drum = page.getByRole('listitem').filter({ hasText: 'DR-288-77' });
  await expect(drum).toContainText('Rest: 1200 m');
  await expect(drum).toHaveCount(1);

  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 3');
  const path = `/projects/${project.id}/kvz/${kvz.id}`;
  const before = await readStock(server.address);
  const onSite = await browser.newContext({ baseURL: server.address, locale: 'de-DE', hasTouch: true });
  const crew = await onSite.newPage();
  await signIn(crew, 'crew1');
  await readCable(crew, path, { start: '20,25', end: '170,5', drum: 'DR-288-77' });
  await countCassettes(crew, path, kvz.plannedCassettes);
  await tickEverything(crew, path);

  await expect
    .poll(async () => (await readStock(server.address)).cassettes.usedInKvz, { timeout: 30_000 })
    .toBe(before.cassettes.usedInKvz + kvz.plannedCassettes);
  await page.reload();
  await expect(drum).toContainText('Rest: 1049,75 m');
  await drum.getByText('Abschnitte von dieser Trommel (1)').click();
  await expect(drum).toContainText('20,25 — 170,5 (150,25 m)');

  await page.goto(`/projects/${project.id}/period-report`);
  const card = page.getByRole('listitem').filter({ has: page.getByRole('heading', { name: 'KVz 3' }) });
  await expect(card).toContainText('Keine Restarbeiten / Abgeschlossen');
  const done = await card.getByRole('listitem').allInnerTexts();
  expect(done.join('\n')).toMatch(/Kassetten: 4 \/ 4[\s\S]*150,25\sm/);

  const downloading = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Excel herunterladen' }).click();
  const [sheet] = await readExcelFile(await (await downloading).path());
  const row = sheet?.data.find(([number]) => number === 'KVz 3');
  expect(String(row?.[3]).split('\n')).toEqual(done);
  expect(row?.[4]).toBe('Keine Restarbeiten / Abgeschlossen');
});

async function readStock(address: string) {
  const office = await TestClient.signedIn(address, 'office');
  const { body } = await office.send('GET', '/materials/summary');
  return MaterialsSummary.parse(body);
}
