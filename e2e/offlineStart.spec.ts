import { findDemoRecord } from '../server/findDemoRecord.ts';
import { expect, goOffline, signIn, test } from './fixtures.ts';

test.use({ serviceWorkers: 'allow' });

const day = 24 * 60 * 60_000;

test('the application starts without a network and shows the device’s data until offline access expires', {
  tag: '@app',
}, async ({ page, context }) => {
  await signIn(page, 'crew1');
  await expect(page.getByText(/^Offline (teilweise )?vorbereitet/)).toBeVisible({ timeout: 30_000 });
  await page.waitForFunction(() => navigator.serviceWorker.controller !== null);
  await context.setOffline(true);

  await page.goto('/projects');
  await expect(page.getByRole('link', { name: /Auenviertel/ })).toBeVisible();
  await page.getByRole('link', { name: /Auenviertel/ }).click();
  await expect(page.getByRole('heading', { name: 'Auenviertel' })).toBeVisible();
  await page.getByRole('searchbox').fill('kvz 1');
  await expect(page.getByRole('link', { name: /KVz 1/ }).first()).toBeVisible();
  await page.goto('/admin');
  await expect(page.getByText('ist eine Verbindung zum Server erforderlich')).toBeVisible();

  await page.clock.setFixedTime(Date.now() + 8 * day);
  await page.goto('/projects');
  await expect(page.getByText('Lokale Berechtigung abgelaufen')).toBeVisible();
});

test('a crew is back on its own page of a cabinet when the server has renewed an expired offline access', {
  tag: '@app',
}, async ({ page, context, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 2');
  await signIn(page, 'crew1');
  await page.goto(`/projects/${project.id}/kvz/${kvz.id}/checklist`);
  await goOffline(page);
  await page.clock.setSystemTime(Date.now() + 8 * day);
  server.store.tick = () => Date.now() + 8 * day;
  await page.reload();
  await expect(page.getByText('Lokale Berechtigung abgelaufen')).toBeVisible();

  await context.setOffline(false);
  await expect(page.getByText(/^Offline (teilweise )?vorbereitet/)).toBeVisible({ timeout: 30_000 });
  await context.setOffline(true);
  await page.getByRole('checkbox', { name: 'Rohrmontage' }).click();
  await expect(page.getByText('Ausstehend').first()).toBeVisible();
});

test('a phone whose clock is slow warns about it, and works offline once the clock is set', {
  tag: '@app',
}, async ({ page, context }) => {
  await page.clock.install({ time: Date.now() - day });
  await signIn(page, 'crew1');
  await expect(page.getByText('Die Uhr dieses Geräts geht falsch')).toBeVisible();
  await expect(page.getByText(/^Offline (teilweise )?vorbereitet/)).toBeVisible({ timeout: 30_000 });
  await context.setOffline(true);
  await expect(page.getByText('Lokale Berechtigung abgelaufen')).toBeVisible();
  await expect(page.getByText('Die Uhr dieses Geräts geht nach')).toBeVisible();

  await page.clock.setSystemTime(Date.now());
  await page.getByRole('button', { name: 'Erneut versuchen' }).click();
  await expect(page.getByRole('link', { name: /Auenviertel/ }).first()).toBeVisible();
});

test('a phone whose clock is days ahead says why a cabinet can’t be opened, and opens it once the clock is set', {
  tag: '@app',
}, async ({ page, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const cabinet = findDemoRecord(project.kvz, 'number', 'KVz 1');
  await page.clock.install({ time: Date.now() + 6 * day });
  await signIn(page, 'crew1');
  await page.goto(`/projects/${project.id}/kvz/${cabinet.id}`);
  const warning = page.getByText('Die Uhr dieses Geräts geht falsch');
  await expect(warning).toBeVisible();

  await page.clock.setSystemTime(Date.now());
  // The user returns from the phone's settings.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange', { bubbles: true })));
  await expect(page.getByRole('link', { name: /Checkliste/ })).toBeVisible();
  await expect(warning).toBeHidden();
});

test('a device on which no user has signed in says so when it starts without a network', {
  tag: '@app',
}, async ({ page, context }) => {
  await page.goto('/home');
  await expect(page.getByTestId('login-input')).toBeVisible();
  await page.waitForFunction(() => navigator.serviceWorker.ready);
  await context.setOffline(true);
  await page.goto('/projects');
  await expect(page.getByText('kein gültiger lokaler Zugang')).toBeVisible();
});

test('a crew can go on working after the browser has deleted the data of the open application', {
  tag: '@app',
}, async ({ page, context, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const cabinet = findDemoRecord(project.kvz, 'number', 'KVz 1');
  await signIn(page, 'crew1');
  const prepared = page.getByText('Offline vorbereitet: 6 von 6 Projekten');
  await expect(prepared).toBeVisible({ timeout: 30_000 });
  await page.goto(`/projects/${project.id}/kvz/${cabinet.id}/checklist`);
  const item = page.getByRole('checkbox', { name: /Endkappen/ });
  await expect(item).toBeVisible();
  const devtools = await context.newCDPSession(page);
  await devtools.send('Storage.clearDataForOrigin', { origin: server.address, storageTypes: 'indexeddb' });
  // The first try only shows the application that its data is gone.
  await item.click();
  await expect(async () => {
    await item.check({ timeout: 2000 });
    const isDelivered = () => cabinet.checklist.find(({ code }) => code === 'END_CAPS')?.completed;
    await expect.poll(isDelivered, { timeout: 5000 }).toBe(true);
  }).toPass();
  await expect(prepared).toBeVisible({ timeout: 30_000 });
});
