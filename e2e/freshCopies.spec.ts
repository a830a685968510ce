import { findDemoRecord } from '../server/findDemoRecord.ts';
import { TestClient } from '../server/TestClient.ts';
import { expect, signIn, test } from './road.ts';

test.use({ serviceWorkers: 'allow', viewport: { width: 390, height: 844 } });

test('what the office changes is on a phone as soon as a list or a page there names it', {
  tag: '@field-work',
}, async ({ page, context, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const cabinet = findDemoRecord(project.kvz, 'number', 'KVz 2');
  const cabinetPath = `/projects/${project.id}/kvz/${cabinet.id}`;
  server.switches.trashProject(project.id);
  await signIn(page, 'crew1');
  await expect(page.getByText(/^Offline vorbereitet/)).toBeVisible({ timeout: 30_000 });

  server.switches.restoreProject(project.id);
  await page.goto('/projects');
  await expect(page.getByRole('link', { name: 'Auenviertel' })).toBeVisible();
  await page.goto(cabinetPath);
  await expect(page.getByText('Lindenallee 2')).toBeVisible();

  const office = await TestClient.signedIn(server.address, 'office');
  const correction = { number: 'KVz 2', address: 'Neuer Weg 7', version: cabinet.version };
  expect(await office.send('PATCH', cabinetPath, correction)).toMatchObject({ status: 200 });
  await page.goto('/projects');
  await page.goto(cabinetPath);
  await expect(page.getByText('Neuer Weg 7')).toBeVisible();
  await context.setOffline(true);
  await page.reload();
  await expect(page.getByText('Neuer Weg 7')).toBeVisible();
});
