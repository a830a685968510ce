import { createHash } from 'node:crypto';
import { expect, type Page, test } from '@playwright/test';
import { buildWithPage } from '../dev/buildWithPage.ts';
import { demoPassword } from '../server/demo/demoPassword.ts';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { PHOTO_QUOTA_BYTES } from '../src/offline/vault/vaultSpace.ts';
import { countStoredImages } from './countStoredImages.ts';
import { startSite } from './fixtures.ts';

// A trace would record every photo that is sent.
test.use({ trace: 'off' });

const photoCount = 180;
const photoBytes = 1_000_000;

test('a device full of photos delivers them all while the crew keeps checking items', {
  tag: '@photos',
}, async ({ browser }) => {
  test.setTimeout(240_000);
  const { folder, remove } = await buildWithPage('dev/offline.html');
  const server = await startSite(folder);
  const context = await browser.newContext({ baseURL: server.address, locale: 'de-DE' });
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 1');
  const { digests, storedBytes } = await fillDevice(await context.newPage(), project.name, kvz.id);
  expect(new Set(digests).size).toBe(photoCount);
  expect(storedBytes / PHOTO_QUOTA_BYTES).toBeGreaterThan(0.9);
  const findArrived = () => [...project.photos.values()].filter(({ sha256 }) => digests.includes(sha256));

  const page = await context.newPage();
  await page.goto(`/projects/${project.id}/kvz/${kvz.id}/checklist`);
  const item = page.getByRole('checkbox', { name: 'Kabelmontage' });
  for (const [number, share] of [0, 0.15, 0.3, 0.45, 0.6].entries()) {
    const arrived = () => findArrived().length / photoCount;
    await expect.poll(arrived, { timeout: 60_000 }).toBeGreaterThanOrEqual(share);
    const isDone = number % 2 === 0;
    // The checkbox changes once the entry is stored, not with the click.
    await item.click();
    await expect(item).toBeChecked({ checked: isDone });
    expect(arrived()).toBeLessThan(1);
  }

  await expect.poll(() => findArrived().length, { timeout: 60_000 }).toBe(photoCount);
  for (const { id, sha256 } of findArrived()) {
    const bytes = server.store.files.read(project.id, id) ?? Buffer.alloc(0);
    expect(createHash('sha256').update(bytes).digest('hex')).toBe(sha256);
  }
  await expect.poll(() => kvz.checklist.find(({ code }) => code === 'CABLE')?.completed).toBe(true);
  await expect.poll(() => page.evaluate(countStoredImages)).toBe(0);
  const usedBytes = () => page.evaluate(async () => (await navigator.storage.estimate()).usage);
  await expect.poll(usedBytes).toBeLessThan(storedBytes / 10);

  await context.close();
  await server.close();
  remove();
});

/** Queues the photos on a page that doesn't deliver them by itself. */
async function fillDevice(page: Page, projectName: string, objectId: string) {
  await page.goto('/dev/offline.html');
  const input = { password: demoPassword, projectName, objectId, photoCount, photoBytes };
  const filled = await page.evaluate(async (given) => {
    const { device } = window;
    await device.signIn('crew1', given.password);
    await device.takeAlong(given.projectName);
    const picture = new Uint8Array(given.photoBytes);
    const digests: string[] = [];
    for (let count = 0; count < given.photoCount; count += 1) {
      crypto.getRandomValues(picture.subarray(0, 65_536));
      const { wire } = await device.keepPhoto(given.objectId, picture);
      if (wire.operationType === 'PHOTO_UPLOAD') digests.push(wire.payload.sha256);
    }
    return { digests, storedBytes: await device.layer.countPhotoBytes() };
  }, input);
  await page.close();
  return filled;
}
