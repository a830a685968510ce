/*
 * Prepares a signed-in page for work without a network, opens a cabinet's checklist on it and then
 * repeats one round: hand over a photo, save it, and time the bare decoding and encoding of the
 * same picture. The timing runs inside the page through `window.photoMeasures`, while this script
 * drives the page and collects the numbers. The ratio and the sum of long tasks are reported
 * separately, so either can fail the run.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright';
import { findChromium } from '../scripts/findChromium.mjs';
import { ensureBuild } from '../scripts/prepare.mjs';
import { demoPassword } from '../server/demo/demoPassword.ts';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { startServer } from '../server/startServer.ts';
import { DEFAULT_PHOTO_POLICY } from '../src/core/contracts/photos.ts';
import { layOutPhoto } from '../src/photos/layOutPhoto.ts';
import { prepareMeasures } from './photo/prepareMeasures.ts';
import { report, reportRatio } from './report.ts';

// Time from the click that saves a 12-megapixel photo until it is safely queued, as a ratio to decoding it and
// encoding it once in its stored size and quality. Both are measured alternately, in a browser that stores the
// queue on disk.
const samples = 21;
/**
 * Rounds -3 to -1 run in full but aren't recorded, so 24 photos are saved for 21 samples.
 */
const warmUp = 3;

ensureBuild();
const server = await startServer({ dist: 'dist' });
const profile = mkdtempSync(join(tmpdir(), 'bench-profile-'));
const context = await chromium.launchPersistentContext(profile, {
  executablePath: findChromium(),
  baseURL: server.address,
  viewport: { width: 390, height: 844 },
  locale: 'de-DE',
});
await context.request.post('/api/auth/login', { data: { login: 'crew1', password: demoPassword } });
const page = await context.newPage();
await page.goto('/home');
await page.getByText(/^Offline (teilweise )?vorbereitet/).waitFor();
// The checklist is opened without a network, so a service worker must control the page before the
// connection is cut.
await page.waitForFunction(() => navigator.serviceWorker.controller !== null);
await context.setOffline(true);
const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
const { id } = findDemoRecord(project.kvz, 'number', 'KVz 1');
await page.goto(`/projects/${project.id}/kvz/${id}/checklist`);

// The functions live in the current document and would be lost with a navigation, so they are
// added after the last one.
await prepareMeasures(page);
const example = readFileSync('server/demo/photos/cabinet.jpg').toString('base64');
await page.evaluate((picture) => window.photoMeasures.takePicture(picture), example);
/**
 * The size must match the canvas of 4000 by 3000 that `takePicture` draws, or the reference would
 * be laid out for another picture than the one saved.
 */
const { width, height } = layOutPhoto({ width: 4000, height: 3000 }, DEFAULT_PHOTO_POLICY.longSide, 1);
const stored = [width, height, DEFAULT_PHOTO_POLICY.quality] as const;

const saved: number[] = [];
const bare: number[] = [];
let longTasks = 0;
for (let sample = -warmUp; sample < samples; sample += 1) {
  const camera = page.locator('input[type=file][capture]').first();
  await camera.evaluate((input: HTMLInputElement) => window.photoMeasures.handOver(input));
  await page.getByRole('figure').getByRole('img').waitFor();
  // Wait until the page is idle.
  await page.waitForTimeout(300);
  await page.getByRole('button', { name: 'Foto sicher speichern' }).click();
  // Must follow the click, whose submit event starts a new promise: before it, this would return
  // the previous photo's times, or wait forever in the first round.
  const saving = await page.evaluate(() => window.photoMeasures.takeSaving());
  const time = await page.evaluate((size) => window.photoMeasures.timeBarePlatform(...size), stored);
  if (sample < 0) continue;
  saved.push(saving.time);
  longTasks += saving.longTasks;
  bare.push(time);
}
reportRatio('save a camera photo of 12 megapixels', saved, bare, 1.6);
report(`tasks above 50 ms on the main thread, ${samples} photos`, longTasks, 0);

// The browser uses the profile as long as the context is open, so the directory is removed last.
await context.close();
await server.close();
rmSync(profile, { recursive: true });
