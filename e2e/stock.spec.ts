import { findDemoRecord } from '../server/findDemoRecord.ts';
import { TestClient } from '../server/TestClient.ts';
import { MaterialsSummary } from '../src/core/contracts/materials.ts';
import { expect, signIn, test } from './road.ts';
import { countCassettes, readCable, tickEverything } from './workAtCabinet.ts';

test.use({ hasTouch: true });

test('a drum is registered once though the answer gets lost, and stock and report tell what a crew has laid from it', {
  tag: '@admin',
}, async ({ page, browser, server }) => {
  test.setTimeout(180_000);
  await signIn(page, 'office');
  await page.goto('/materials');
  await page.getByRole('button', { name: 'Kabeltrommel hinzufügen' }).click();
  await page.getByLabel('Trommel-Nr.').fill(' DR-288-77 ');
  await page.getByLabel('Anfangslänge (m)').fill('1200');
  server.switches.disturb({ method: 'POST', path: '/materials/drums$', what: { type: 'LOSE_ANSWER' } });
  const save = page.getByRole('button', { name: 'Speichern' });
  await save.click();
  await expect(page.getByRole('alert')).toBeVisible();
  await save.click();
  await expect(page.getByText('Änderungen gespeichert.')).toBeVisible();
  const drum = page.getByRole('listitem').filter({ hasText: 'DR-288-77' });
  await expect(drum).toContainText('Rest: 1200 m');
  await expect(drum).toHaveCount(1);

  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 1');
  const path = `/projects/${project.id}/kvz/${kvz.id}`;
  const before = await readStock(server.address);
  const onSite = await browser.newContext({ baseURL: server.address, locale: 'de-DE', hasTouch: true });
  const crew = await onSite.newPage();
  await signIn(crew, 'crew1');
  await readCable(crew, path, { start: '20,25', end: '170,5', drum: 'DR-288-77' });
  await countCassettes(crew, path, 2);
  await tickEverything(crew, path);

  await expect
    .poll(async () => (await readStock(server.address)).cassettes.usedInKvz, { timeout: 30_000 })
    .toBe(before.cassettes.usedInKvz + 2);
  await page.reload();
  await expect(drum).toContainText('Rest: 1049,75 m');
  await drum.locator('summary').first().click();
  await drum.getByText('Abschnitte von dieser Trommel (1)').click();
  await expect(drum).toContainText('20,25 — 170,5 (150,25 m)');
});

async function readStock(address: string) {
  const office = await TestClient.signedIn(address, 'office');
  const { body } = await office.send('GET', '/materials/summary');
  return MaterialsSummary.parse(body);
}
