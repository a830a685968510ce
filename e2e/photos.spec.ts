import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import type { Locator } from '@playwright/test';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { readPhotoExif, writePhotoExif } from '../src/core/contracts/photoExif.ts';
import { countStoredImages } from './countStoredImages.ts';
import { expect, signIn, test } from './fixtures.ts';

test.use({ serviceWorkers: 'allow' });

const picture = readFileSync('server/demo/photos/cabinet.jpg');
const place = { latitude: 52.5, longitude: 13.4 };

test('photos taken offline arrive unchanged, even if the connection breaks during the upload', {
  tag: '@photos',
}, async ({ page, context, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 1');
  const known = new Set(project.photos.keys());
  const checklist = `/projects/${project.id}/kvz/${kvz.id}/checklist`;

  await context.grantPermissions(['geolocation']);
  await context.setGeolocation({ ...place, accuracy: 7 });
  await signIn(page, 'crew1');
  await expect(page.getByText(/^Offline (teilweise )?vorbereitet/)).toBeVisible({ timeout: 30_000 });
  await page.waitForFunction(() => navigator.serviceWorker.controller !== null);
  await context.setOffline(true);
  await page.goto(checklist);

  const item = page.getByRole('listitem').filter({ hasText: 'Kabelmontage' });
  const save = page.getByRole('button', { name: 'Foto sicher speichern' });
  await pick(item.locator('input[capture]'), picture);
  await page.getByRole('button', { name: 'Standort zu diesem Foto hinzufügen' }).click();
  await expect(page.getByRole('figure')).toContainText('52.500000, 13.400000');
  await save.click();
  await expect(page.getByText('wartet auf Übertragung')).toHaveCount(1);

  const original = Buffer.from(
    writePhotoExif(picture, '2026-02-03T10:00:00.000Z', {
      ...place,
      accuracy: 1,
      measuredAt: '2026-02-03T10:00:00.000Z',
      source: 'GEOLOCATION_API',
    }),
  );
  const fromGallery = item.locator('input[type=file]:not([capture])');
  await pick(fromGallery, original);
  await save.click();
  await expect(page.getByText('wartet auf Übertragung')).toHaveCount(2);
  await pick(fromGallery, Buffer.concat([picture, Buffer.alloc(6 * 1024 * 1024)]));
  await save.click();
  await expect(page.getByText('Das Foto ist zu groß')).toBeVisible();
  expect(await page.evaluate(countStoredImages)).toBe(4);
  await page.close();

  server.testControls.injectFault({ path: '/work-photos/upload$', what: { type: 'HANG_UP' } });
  server.testControls.injectFault({ path: '/work-photos/upload$', what: { type: 'LOSE_ANSWER' } });
  await context.setOffline(false);
  const next = await context.newPage();
  await next.goto(checklist);
  const arrived = () => [...project.photos.values()].filter(({ id }) => !known.has(id));
  await next.getByRole('button', { name: 'Synchronisierung' }).click();
  await expect(async () => {
    await next.getByRole('button', { name: 'Erneut versuchen' }).click({ timeout: 5000 });
    expect(arrived()).toHaveLength(2);
    expect(await next.evaluate(countStoredImages)).toBe(0);
  }).toPass();

  const scope = {
    type: 'KVZ_CHECKLIST',
    itemId: kvz.checklist.find(({ code }) => code === 'CABLE')?.id,
    code: 'CABLE',
  };
  // A failed upload is only retried after a delay, so the next photo may overtake it.
  const [taken, kept] = arrived().sort((a, b) => a.timeSource.localeCompare(b.timeSource));
  expect(taken).toMatchObject({
    scope,
    timeSource: 'CAMERA',
    gps: { ...place, accuracy: 7 },
    watermarkVersion: 1,
  });
  expect(kept).toMatchObject({ scope, timeSource: 'GALLERY', capturedAt: '2026-02-03T10:00:00.000Z' });
  expect(server.store.files.read(project.id, kept?.id ?? '')).toEqual(original);
  const bytes = server.store.files.read(project.id, taken?.id ?? '') ?? Buffer.alloc(0);
  expect(createHash('sha256').update(bytes).digest('hex')).toBe(taken?.sha256);
  expect(readPhotoExif(bytes).capturedAt?.slice(0, 19)).toBe(taken?.capturedAt?.slice(0, 19));
});

test('a photo delivered after its page was closed is shown on the next visit', { tag: '@photos' }, async ({
  page,
  server,
}) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 1');
  const photoCount = project.photos.size;
  await signIn(page, 'crew1');
  await expect(page.getByText(/^Offline (teilweise )?vorbereitet/)).toBeVisible({ timeout: 30_000 });
  await page.goto(`/projects/${project.id}/kvz/${kvz.id}`);
  const photos = page.getByRole('link', { name: /^Fotos/ });
  await photos.click();
  await expect(page.getByRole('button', { name: 'Foto öffnen' })).toHaveCount(12);

  server.testControls.injectFault({
    path: '/work-photos/upload$',
    what: { type: 'DELAY', milliseconds: 1000 },
  });
  await page.getByRole('button', { name: 'Foto hinzufügen' }).click();
  await pick(page.locator('input[capture]'), picture);
  const comment = page.getByLabel('Kommentar (optional)');
  await comment.fill('Endkappe sitzt');
  await page.getByRole('button', { name: 'Foto sicher speichern' }).click();
  await expect(comment).toBeHidden();
  await page.goBack();
  await expect.poll(() => project.photos.size).toBe(photoCount + 1);
  await expect(page.getByTitle('Alles vom Server bestätigt')).toBeVisible();
  await photos.click();
  await expect(page.getByText('Endkappe sitzt')).toBeVisible();
});

test('a photo that a proxy refuses as too large stays queued until the proxy accepts it', {
  tag: '@photos',
}, async ({ page, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 1');
  const photoCount = project.photos.size;
  await signIn(page, 'crew1');
  await expect(page.getByText(/^Offline (teilweise )?vorbereitet/)).toBeVisible({ timeout: 30_000 });
  await page.goto(`/projects/${project.id}/kvz/${kvz.id}/photos`);
  const refusal = { path: '/work-photos/upload$', times: 99, what: { type: 'REFUSE', status: 413 } } as const;
  server.testControls.injectFault(refusal);
  await page.getByRole('button', { name: 'Foto hinzufügen' }).click();
  await pick(page.locator('input[capture]'), picture);
  await page.getByRole('button', { name: 'Foto sicher speichern' }).click();
  await expect.poll(() => page.evaluate(countStoredImages)).toBe(2);

  await page.goto(`/offline?screen=queue&project=${project.id}`);
  await expect(page.getByText('zu groß für den Weg zum Server')).toBeVisible();
  expect(await page.evaluate(countStoredImages)).toBe(2);
  server.testControls.calm();
  await page.getByRole('button', { name: 'Synchronisierung' }).click();
  await page.getByRole('button', { name: 'Erneut versuchen' }).click();
  await expect.poll(() => project.photos.size).toBe(photoCount + 1);
});

test('nothing covers the buttons that save a photo and retry its upload', { tag: '@photos' }, async ({
  page,
  server,
}) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 1');
  await signIn(page, 'crew1');
  await expect(page.getByText(/^Offline (teilweise )?vorbereitet/)).toBeVisible({ timeout: 30_000 });
  await page.goto(`/projects/${project.id}/kvz/${kvz.id}/checklist`);
  await page.evaluate(() => {
    document.documentElement.style.fontSize = '130%';
  });
  const item = page.getByRole('listitem').filter({ hasText: 'Kabelmontage' });
  await pick(item.locator('input[capture]'), picture);
  await expect(page.getByRole('img', { name: 'Ausgewähltes Foto' })).toBeVisible();
  const save = page.getByRole('button', { name: 'Foto sicher speichern' });
  await expect.poll(() => isOnTop(save)).toBe(true);

  const refusal = { type: 'REFUSE', status: 422, code: 'PHOTO_SCOPE_INVALID' } as const;
  server.testControls.injectFault({ path: '/work-photos/upload$', what: refusal });
  await save.click();
  const failed = page.getByRole('listitem').filter({ hasText: 'Übertragung fehlgeschlagen' });
  const retry = failed.getByRole('button', { name: 'Erneut versuchen' });
  await expect(failed.getByRole('alert')).toBeVisible({ timeout: 45_000 });
  // Scrolls the button to just below the bars at the top of the page.
  await retry.evaluate((button) => window.scrollBy(0, button.getBoundingClientRect().top - 130));
  expect(await isOnTop(retry)).toBe(true);
});

/** Whether a tap on the centre of the element hits it without scrolling. */
function isOnTop(element: Locator): Promise<boolean> {
  return element.evaluate((target) => {
    const { left, top, width, height } = target.getBoundingClientRect();
    return target.contains(document.elementFromPoint(left + width / 2, top + height / 2));
  });
}

function pick(input: Locator, buffer: Buffer): Promise<void> {
  return input.setInputFiles({ name: 'photo.jpg', mimeType: 'image/jpeg', buffer });
}
