import { findDemoRecord } from '../server/findDemoRecord.ts';
import { expect, signIn, test } from './fixtures.ts';
import { openInShell } from './standInShell.ts';

test.use({ serviceWorkers: 'allow' });

const offer = {
  versionCode: 105,
  versionName: '1.5.0',
  apkUrl: 'https://updates.example/app-105.apk',
  forceUpdate: false,
  releaseNotes: 'Schnellere Fotos\nNeue Materialliste',
};

test('a postponed update is only offered again with a higher version', { tag: '@app' }, async ({
  page,
  server,
}) => {
  const shell = await openInShell(page);
  server.testControls.offerAndroidUpdate(offer);
  await page.goto('/login');
  const dialog = page.getByRole('dialog', { name: 'Update verfügbar' });
  await expect(dialog).toContainText('1.4.0 (104) → Neue Version: 1.5.0 (105)');
  await dialog.getByRole('button', { name: 'Später' }).click();
  await expect(dialog).toBeHidden();

  const answer = page.waitForResponse('**/api/app-update/android');
  await shell.resume();
  await (await answer).finished();
  await expect(dialog).toBeHidden();
  server.testControls.offerAndroidUpdate({ ...offer, versionCode: 106 });
  await shell.resume();
  await expect(dialog).toContainText('1.5.0 (106)');
  await page.keyboard.press('Escape');
  await expect(dialog).toBeHidden();
});

test('a mandatory update waits until the photo being taken is saved', { tag: '@app' }, async ({
  page,
  server,
}) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 1');
  const shell = await openInShell(page);
  await signIn(page, 'crew1');
  await expect(page.getByText(/^Offline (teilweise )?vorbereitet/)).toBeVisible({ timeout: 30_000 });
  await page.goto(`/projects/${project.id}/kvz/${kvz.id}/checklist`);
  const item = page.getByRole('listitem').filter({ hasText: 'Kabelmontage' });
  await item.getByRole('button', { name: 'Foto aufnehmen' }).click();
  await expect.poll(() => shell.countCalls('Camera.getPhoto')).toBe(1);

  server.testControls.offerAndroidUpdate({ ...offer, forceUpdate: true });
  const answer = page.waitForResponse('**/api/app-update/android');
  await shell.resume();
  await (await answer).finished();
  const dialog = page.getByRole('dialog', { name: 'App-Update erforderlich' });
  await expect(dialog).toBeHidden();
  await shell.endCamera();
  await expect(page.getByRole('img', { name: 'Ausgewähltes Foto' })).toBeVisible();
  await expect(dialog).toBeHidden();
  await page.getByRole('button', { name: 'Foto sicher speichern' }).click();
  await expect(dialog).toBeVisible();
  await expect(dialog.getByRole('button', { name: 'Später' })).toHaveCount(0);
  for (let press = 0; press < 3; press += 1) await page.keyboard.press('Escape');
  await page.mouse.click(5, 5);
  await expect(dialog).toBeVisible();
});

test('the download of an update continues when the app returns to the foreground without a network', {
  tag: '@app',
}, async ({ page, context, server }) => {
  const shell = await openInShell(page);
  server.testControls.offerAndroidUpdate(offer);
  await page.goto('/login');
  const dialog = page.getByRole('dialog', { name: 'Update verfügbar' });
  const update = dialog.getByRole('button', { name: 'Jetzt aktualisieren' });
  await update.click();
  await expect.poll(() => shell.countCalls('AppUpdater.downloadAndInstall')).toBe(1);
  await shell.tellProgress(42, 12_582_912, 29_884_416);
  await expect(dialog.getByRole('status')).toContainText('42 % (12.0 / 28.5 MB)');
  for (const button of await dialog.getByRole('button').all()) await expect(button).toBeDisabled();

  await context.setOffline(true);
  await shell.resume();
  await shell.tellProgress(-1, 13_631_488, 0);
  await expect(dialog.getByRole('status')).toContainText('(13.0 MB)');
  await shell.endDownload('Connection reset');
  await expect(dialog.getByRole('alert')).toContainText('konnte nicht heruntergeladen werden');
  await expect(update).toBeFocused();
});

test('a missing permission to install leads to the system settings', { tag: '@app' }, async ({
  page,
  server,
}) => {
  const shell = await openInShell(page, { canInstall: false });
  server.testControls.offerAndroidUpdate(offer);
  await page.goto('/login');
  const hint = page.getByText('Unbekannte Apps installieren');
  await expect(hint).toBeVisible();
  await page.getByRole('button', { name: 'Jetzt aktualisieren' }).click();
  await page.getByRole('button', { name: 'Berechtigungseinstellungen öffnen' }).click();
  await expect.poll(() => shell.countCalls('AppUpdater.openInstallPermissionSettings')).toBe(1);
  await shell.allowInstalling();
  await shell.resume();
  await expect(hint).toBeHidden();
  expect(await shell.countCalls('AppUpdater.downloadAndInstall')).toBe(0);
  await page.getByRole('button', { name: 'Jetzt aktualisieren' }).click();
  await expect.poll(() => shell.countCalls('AppUpdater.downloadAndInstall')).toBe(1);
});

test('a browser never requests the Android update', { tag: '@app' }, async ({ page, context, server }) => {
  server.testControls.offerAndroidUpdate({ ...offer, forceUpdate: true });
  const asked: string[] = [];
  context.on('request', (request) => asked.push(new URL(request.url()).pathname));
  await signIn(page, 'office');
  await page.waitForFunction(() => navigator.serviceWorker.controller !== null);
  for (const address of ['/projects', '/materials', '/settings', '/admin/trash']) {
    await page.goto(address);
    await expect(page.getByRole('main')).toBeVisible();
    await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  }
  expect(asked).toContain('/sw.js');
  expect(asked.filter((path) => /app-?update/i.test(path))).toEqual([]);
});
