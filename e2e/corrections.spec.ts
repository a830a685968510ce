import type { Page } from '@playwright/test';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import type { StartedServer } from '../server/startServer.ts';
import { TestClient } from '../server/TestClient.ts';
import { expect, signIn, test } from './road.ts';

test('two ducts are added only to the bundle that was previewed, and none is taken away', {
  tag: '@objects',
}, async ({ page, server }) => {
  const { path, project } = findProject(server);
  const bundle = findDemoRecord(project.bundles, 'designation', 'MRV 12 Wiesenweg');
  const colleague = await TestClient.signedIn(server.address, 'office');
  await signIn(page, 'office');
  await page.goto(`${path}/bundles/${bundle.id}`);

  await openTechnical(page);
  await addTwoDucts(page);
  await button(page, 'Änderungen prüfen').click();
  await expect(page.getByText('12 → 14')).toBeVisible();
  const { designation, version } = bundle;
  const renamed = await colleague.send('PATCH', `${path}/edit/MicroductBundle/${bundle.id}`, {
    version,
    changes: { designation, note: 'Rohr 12 ersetzt' },
    sourceCorrection: false,
  });
  expect(renamed.status).toBe(200);
  await button(page, 'Änderungen bestätigen').click();
  await expect(page.getByRole('alert')).toContainText('inzwischen geändert');
  expect(bundle.ducts).toHaveLength(12);

  await button(page, 'Aktuelle Daten laden').click();
  await addTwoDucts(page);
  await button(page, 'Änderungen prüfen').click();
  await button(page, 'Änderungen bestätigen').click();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(page.getByText('14 × 7 mm')).toBeVisible();
  expect(bundle.ducts.slice(12)).toMatchObject([{ identifier: 'Ring 13' }, { identifier: 'Ring 14' }]);

  await openTechnical(page);
  await page.getByLabel('Rohranzahl').fill('13');
  await page.getByLabel('Grund der Korrektur').fill('Ein Rohr zu viel');
  await button(page, 'Änderungen prüfen').click();
  await expect(page.getByRole('alert')).toContainText('Verringerung');
  await expect(button(page, 'Änderungen bestätigen')).toBeDisabled();
});

async function openTechnical(page: Page) {
  // The ducts have closed tools of their own.
  await page.getByRole('button', { name: 'Bearbeiten' }).click();
  await button(page, 'Technische Daten korrigieren').click();
}

async function addTwoDucts(page: Page) {
  await page.getByLabel('Rohranzahl').fill('14');
  for (const duct of [13, 14]) {
    const marking = page.getByRole('group', { name: `Zusatzrohr ${duct}` });
    await marking.getByRole('combobox').selectOption('Rot');
    await marking.getByRole('textbox').fill(`Ring ${duct}`);
  }
  await page.getByLabel('Grund der Korrektur').fill('Zwei Rohre nachgelegt');
}

function button(page: Page, name: string) {
  return page.getByRole('button', { name, exact: true });
}

function findProject({ store }: StartedServer) {
  const project = findDemoRecord(store.records.projects, 'name', 'Auenviertel');
  return { project, path: `/projects/${project.id}` };
}
