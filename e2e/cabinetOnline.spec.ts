import type { Page } from '@playwright/test';
import type { StartedServer } from '../server/startServer.ts';
import { TestClient } from '../server/TestClient.ts';
import { expect, signIn, test } from './fixtures.ts';

test('an administrator creates a cabinet, and can’t overwrite a colleague’s concurrent cassette count', {
  tag: '@objects',
}, async ({ page, server }) => {
  await page.setViewportSize({ width: 1440, height: 900 });
  await signIn(page, 'office');
  const projectPath = findProject(server);
  await page.goto(`${projectPath}/kvz`);
  await expect(page.getByRole('link', { name: /^KVz 2\b/ })).toHaveCount(1);
  await page.getByRole('link', { name: 'KVz anlegen' }).click();
  await page.getByLabel('KVz-Nummer').fill(' 12A99 ');
  await page.getByLabel('Adresse').fill('Schulweg 9');
  await page.getByLabel('Breitengrad').fill('52,5');
  await save(page);
  await expect(page.getByRole('alert')).toHaveText('Breitengrad und Längengrad nur zusammen angeben.');
  await page.getByLabel('Längengrad').fill('13.4x');
  await expect(page.getByRole('button', { name: 'Speichern' })).toBeDisabled();
  await page.getByLabel('Längengrad').fill('13.4');
  await save(page);
  await expect(page.getByRole('heading', { name: '12A99 · Schulweg 9' })).toBeVisible();
  const kvz = findKvz(server, '12A99');
  expect(kvz).toMatchObject({ latitude: 52.5, longitude: 13.4 });

  await page.getByTestId('kvz-tile-cassettes').click();
  await page.locator('summary', { hasText: 'Geplante Kassetten' }).click();
  const planned = page.getByLabel('Geplante Kassetten');
  const installed = page.getByLabel('Montierte Kassetten');
  await planned.fill('8');
  await installed.fill('9');
  await save(page);
  await expect(page.getByRole('alert')).toHaveText('Es sind mehr Kassetten montiert als geplant.');
  await installed.fill('0');

  const colleague = await TestClient.signedIn(server.address, 'office');
  const counts = { plannedCassettes: 6, installedCassettes: 1, version: kvz.cassetteVersion };
  const { status } = await colleague.send('PATCH', `${projectPath}/kvz/${kvz.id}/cassettes`, counts);
  expect(status).toBe(200);
  await save(page);
  await expect(page.getByRole('alert')).toContainText('inzwischen geändert');
  await expect(planned).toHaveValue('8');
  expect(kvz).toMatchObject({ plannedCassettes: 6, installedCassettes: 1 });

  await page.getByRole('button', { name: 'Aktuelle Daten laden' }).click();
  await expect(installed).toHaveValue('1');
  await expect(planned).toHaveValue('8');
  await save(page);
  await expect(page.getByText('Änderungen gespeichert.')).toBeVisible();
  expect(kvz).toMatchObject({ plannedCassettes: 8, installedCassettes: 1 });
  await expect(page.getByText('Kassettenmontage 1/8')).toBeVisible();
});

test('checked items and comments at a cabinet show the right item and user', { tag: '@objects' }, async ({
  page,
  server,
}) => {
  await signIn(page, 'office');
  const kvz = findKvz(server, 'KVz 1');
  const kvzPath = `${findProject(server)}/kvz/${kvz.id}`;
  await page.goto(`${kvzPath}/checklist`);
  const item = page.getByRole('listitem').filter({ hasText: 'Kabelmontage' });
  await item.getByRole('checkbox').check();
  await expect(item).toContainText('Katrin Vogt');
  // The checked item stays in position, so that the next tap can't hit another item instead.
  await expect(item.getByRole('checkbox')).toBeVisible();
  expect(kvz.checklist.find(({ code }) => code === 'CABLE')?.completed).toBe(true);

  server.testControls.injectFault({ path: '/checklist/', what: { type: 'REFUSE', status: 500 } });
  const other = page.getByRole('listitem').filter({ hasText: 'Endkappenmontage' });
  await other.getByRole('checkbox').click();
  await expect(page.getByRole('alert')).toBeVisible();
  await expect(other.getByRole('checkbox')).not.toBeChecked();

  await item.getByRole('button', { name: 'Kommentar hinzufügen' }).click();
  await expect(page.getByLabel('Bezug')).toHaveValue('CABLE');
  await page.getByRole('textbox', { name: 'Kommentar' }).fill('Kabel sitzt fest.');
  await page.getByRole('button', { name: 'Kommentar hinzufügen' }).click();
  const comment = page.getByRole('listitem').filter({ hasText: 'Kabel sitzt fest.' });
  await expect(comment).toContainText('Katrin Vogt');
  await expect(comment).toContainText('Kabelmontage');
});

test('an employee can’t open or change what only the office may, by link or by request', {
  tag: '@objects',
}, async ({ page, server }) => {
  await signIn(page, 'crew1');
  const projectPath = findProject(server);
  const kvz = findKvz(server, 'KVz 1');
  const refusals = [
    'projectAudit.section',
    'members',
    'projectSettings',
    'technicalChanges',
    'reference',
    'evs',
    `kvz/${kvz.id}/details?onlineDetails=1`,
  ];
  for (const section of refusals) {
    await page.goto(`${projectPath}/${section}`);
    await expect(page.getByRole('alert'), section).toHaveText(/keine Berechtigung/);
  }
  await page.goto(`${projectPath}/no-such-section`);
  await expect(page.getByRole('alert')).toHaveText('Der Eintrag ist nicht verfügbar.');

  await page.goto(`${projectPath}/tools`);
  await expect(page.getByTestId('project-tools-menu').getByRole('link')).toHaveText([
    'Schächte',
    'Mikrorohrverbände',
    'Spleißaufgaben',
    'Kommentare',
    'Berichte',
  ]);
  await page.goto(`${projectPath}/kvz`);
  await expect(page.getByRole('link', { name: /Lindenallee 2\b/ })).toBeVisible();
  await expect(page.getByRole('link', { name: 'KVz anlegen' })).toHaveCount(0);
  await page.goto(`${projectPath}/kvz/${kvz.id}?onlineDetails=1`);
  await expect(page.getByTestId('kvz-tile-comments')).toHaveAttribute('href', /onlineDetails=1$/);
  await expect(page.getByTestId('kvz-tile-details')).toHaveCount(0);
  await expect(page.getByText('Import-Hinweise')).toHaveCount(0);

  await page.goto(`${projectPath}/kvz/new`);
  await page.getByLabel('KVz-Nummer').fill('X1');
  await page.getByLabel('Adresse').fill('Am Markt 2');
  await save(page);
  await expect(page.getByRole('alert')).toHaveText(/keine Berechtigung/);

  const crew = await TestClient.signedIn(server.address, 'crew1');
  const place = { number: 'X1', address: 'Am Markt 2' };
  const { version, cassetteVersion, plannedCassettes, installedCassettes } = kvz;
  const counts = { plannedCassettes: plannedCassettes + 1, installedCassettes, version: cassetteVersion };
  for (const [method, path, body] of [
    ['POST', '/projects', { name: 'Mine' }],
    ['PATCH', projectPath, { name: 'Mine', version: 0 }],
    ['GET', `${projectPath}/members`, undefined],
    ['GET', `${projectPath}/import-warnings`, undefined],
    ['POST', `${projectPath}/kvz`, place],
    ['PATCH', `${projectPath}/kvz/${kvz.id}`, { ...place, version }],
    ['PATCH', `${projectPath}/kvz/${kvz.id}/cassettes`, counts],
  ] as const) {
    const answer = await crew.send(method, path, body);
    expect([answer.status, answer.body.code], `${method} ${path}`).toEqual([403, 'FORBIDDEN']);
  }
});

function save(page: Page) {
  return page.getByRole('button', { name: 'Speichern' }).click();
}

function findProject({ store }: StartedServer): string {
  const project = [...store.records.projects.values()].find(({ name }) => name === 'Auenviertel');
  return `/projects/${project?.id}`;
}

function findKvz({ store }: StartedServer, number: string) {
  const cabinets = [...store.records.projects.values()].flatMap(({ kvz }) => [...kvz.values()]);
  const kvz = cabinets.find((candidate) => candidate.number === number);
  if (!kvz) throw new Error(`No cabinet ${number}`);
  return kvz;
}
