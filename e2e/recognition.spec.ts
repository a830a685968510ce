import { findDemoRecord } from '../server/findDemoRecord.ts';
import { found } from '../server/Refusal.ts';
import { TestClient } from '../server/TestClient.ts';
import { choose, expect, signIn, test } from './fixtures.ts';

test('the office analyses a plan, merges duplicates, and confirms a connection during a colleague’s new analysis', {
  tag: '@documents',
}, async ({ page, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Birkenpark');
  const document = found([...project.documents.values()].find(({ isPrimary }) => isPrimary));
  const colleague = await TestClient.signedIn(server.address, 'office2');
  const results = page.locator('.workspace-results');
  const button = (name: string | RegExp) => results.getByRole('button', { name });

  await signIn(page, 'office');
  await page.goto(`/projects/${project.id}/documents/${document.id}?tab=analysis`);
  await page.getByText(/^Prüfung erforderlich · Objekte: 30/).click();
  await page.getByRole('button', { name: 'Dokument analysieren' }).click();
  await expect(page.getByRole('progressbar')).toBeVisible();
  await button(/^KVz 301/).click({ timeout: 20_000 });

  // The source of the selected entry is framed on the page. A click on another frame selects the entry read from
  // there.
  await button(/^Im Faserkonzept anzeigen/).click();
  await expect(page.locator('.pdf-viewer [aria-current]')).toBeInViewport();
  const frames = page.locator('.pdf-viewer').getByRole('button', { name: /^Bereich .* Seite 1$/ });
  await frames.first().click();
  await expect(results.getByText('Nordring 1', { exact: true })).toBeVisible();

  const isDouble = () =>
    [...project.importEntries.values()].filter(({ fields }) => /303$/.test(String(fields.number))).length;
  const before = isDouble();
  await button(/^KVz 303.*doppelte/)
    .first()
    .click();
  await button('Geprüfte Duplikate zusammenführen').click();
  const dialog = page.getByRole('dialog');
  await choose(dialog, 'Zielvorschlag', '303');
  await dialog.getByLabel('Grund der Korrektur').fill('Die Legende nennt ihn noch einmal.');
  await dialog.getByRole('button', { name: 'Geprüfte Duplikate zusammenführen' }).click();
  await expect(dialog).toBeHidden();
  expect(isDouble()).toBe(before - 1);

  // A click on a frame doesn't take away the form of a connection, unless the user agrees.
  const reason = results.getByLabel('Grund der Korrektur');
  await button('Vorläufige Verbindungen').click();
  await button(/ → /).first().click();
  await button('Bearbeiten').click();
  await reason.fill('Am Schacht gesehen.');
  for (const answer of ['Weiter bearbeiten', 'Änderungen verwerfen']) {
    await expect(reason).toHaveValue('Am Schacht gesehen.');
    await button(/^Im Faserkonzept anzeigen/).click();
    await frames.first().click();
    await page.getByRole('button', { name: answer }).click();
  }
  await expect(results.getByText('Nordring 1', { exact: true })).toBeVisible();

  const run = found([...project.analyses.values()].at(-1));
  await page.getByRole('tab', { name: 'Topologie prüfen' }).click();
  await button(/^VK 9 · M9/).click();
  await button('Verbindung prüfen').click();
  await results.getByLabel('Prüfkommentar / Begründung').fill('Am Schacht gesehen.');

  server.testControls.limitAnalyses(0);
  const started = await colleague.send('POST', `/projects/${project.id}/documents/${document.id}/analyses`, {
    version: document.version,
    ocr: false,
  });
  expect(started.status).toBe(200);
  await button('Bestätigen').click();
  await expect(results.getByLabel('Prüfkommentar / Begründung')).toBeHidden();
  const decided = run.topology.filter(({ decision }) => decision?.comment === 'Am Schacht gesehen.');
  expect(decided.map(({ status }) => status)).toEqual(['CONFIRMED']);
});
