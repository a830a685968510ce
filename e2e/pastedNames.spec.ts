import type { Page } from '@playwright/test';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { expect, goOffline, signIn, test } from './fixtures.ts';

test.use({ viewport: { width: 390, height: 844 }, serviceWorkers: 'allow' });

// Text copied from letters and spreadsheets can contain non-breaking spaces, and "ü" as two characters.
const pasted = { number: 'KVz\u00a0905', address: 'Gru\u0308ner\u00a0Weg 3' };
const older = { number: 'KVz\u00a0906', address: 'Alte Mu\u0308hle\u00a07' };

test('a cabinet with special characters in its pasted name is found, online and offline', {
  tag: '@objects',
}, async ({ page, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  Object.assign(findDemoRecord(project.kvz, 'number', 'KVz 12'), older);
  await signIn(page, 'office');
  const path = `/projects/${project.id}`;
  await page.goto(`${path}/kvz/new`);
  await page.getByLabel('KVz-Nummer').fill(pasted.number);
  await page.getByLabel('Adresse').fill(pasted.address);
  await page.getByRole('button', { name: 'Speichern' }).click();
  await expect(page.getByRole('heading', { name: 'KVz 905 · Grüner Weg 3' })).toBeVisible();
  expect(findDemoRecord(project.kvz, 'number', 'KVz 905').address).toBe('Grüner Weg 3');

  await findEverywhere(page, path);
  await page.goto('/home');
  await goOffline(page);
  await findEverywhere(page, path);
});

/**
 * Searches the list of cabinets, the project's page, the map and the topology, each time with exactly one match.
 */
async function findEverywhere(page: Page, project: string) {
  for (const screen of ['/kvz', '', '/map', '/topology']) {
    await page.goto(`${project}${screen}`);
    for (const [asked, name] of [
      ['KVz 905', /KVz\s905/],
      [pasted.address, /KVz\s905/],
      ['kvz 906', /KVz\s906/],
      ['Mühle 7', /KVz\s906/],
    ] as const) {
      await page.getByRole('searchbox').fill(asked);
      const entries = page.getByRole('article').or(page.getByRole('listitem'));
      const found = entries.filter({ hasText: /KVz\s\d/, visible: true });
      await expect(found, `"${asked}" on "${screen}"`).toHaveText([name]);
    }
  }
}
