import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type Page, type Request } from 'playwright';
import { buildWithPage } from '../dev/buildWithPage.ts';
import { findChromium } from '../scripts/findChromium.mjs';
import { demoPassword } from '../server/demo/demoPassword.ts';
import { type StartedServer, startServer } from '../server/startServer.ts';
import type { SentRequest, Times } from './offline/measures.ts';
import { reportRatio } from './report.ts';

// What the offline layer costs, as a ratio to a plain loop that does the same work on the same records. The browser
// stores them on the disk, as it does for a crew. Layer and loop are measured alternately, so that other load
// affects both.
const MIB = 1024 * 1024;
const answerDelay = 30;

const { folder: dist, remove } = await buildWithPage('bench/offline/index.html');
const profile = mkdtempSync(join(tmpdir(), 'bench-profile-'));
const context = await chromium.launchPersistentContext(profile, { executablePath: findChromium() });
const servers: StartedServer[] = [];

const [empty, full, ...sites] = await Promise.all([
  openDevice('empty', await openServer(), ['Dorfring']),
  openFullDevice(),
  openSite('north'),
  openSite('east'),
  openSite('south'),
]);
await compareWriting();
await compareOverlay();
await compareReading();
await compareDelivery();

await context.close();
await Promise.all(servers.map((server) => server.close()));
rmSync(profile, { recursive: true });
remove();

async function compareWriting(): Promise<void> {
  const onEmpty: Times = { layer: [], plain: [] };
  const onFull: Times = { layer: [], plain: [] };
  for (let start = 0; start < 400; start += 20) {
    for (const [page, times] of [
      [empty, onEmpty],
      [full, onFull],
    ] as const) {
      const measured = await page.evaluate((from) => window.offlineMeasures.compareWrites(from, 20), start);
      if (start < 60) continue;
      times.layer.push(...measured.layer);
      times.plain.push(...measured.plain);
    }
  }
  reportRatio('queue one operation, empty device', onEmpty.layer, onEmpty.plain, 1.5);
  reportRatio('queue one operation, full device vs. empty device', onFull.layer, onEmpty.layer, 1.2);
}

async function compareOverlay(): Promise<void> {
  const times = await full.evaluate((bytes) => window.offlineMeasures.compareOverlay(500, bytes), 10 * MIB);
  reportRatio('overlay of 500 operations on a package of 10 MiB', times.layer, times.plain, 1.5);
}

async function compareReading(): Promise<void> {
  const [{ page }] = sites;
  const first: number[] = [];
  const further: number[] = [];
  const plain: number[] = [];
  for (let sample = 0; sample < 21; sample += 1) {
    await page.reload();
    const times = await page.evaluate(() => window.offlineMeasures.timeReading());
    first.push(times.first);
    further.push(times.further);
    await page.reload();
    plain.push(await page.evaluate(() => window.offlineMeasures.timePlainReading()));
  }
  reportRatio('first read of 2,000 operations after a start', first, plain, 1.5);
  reportRatio('further read of these operations vs. the first read', further, first, 0.05);
}

async function compareDelivery(): Promise<void> {
  const delivered: number[] = [];
  const bare: number[] = [];
  for (const { page, twinPage } of sites) {
    const requests: SentRequest[] = [];
    page.on('request', (request) => requests.push(describeRequest(request)));
    delivered.push(await page.evaluate(() => window.offlineMeasures.timeDelivery()));
    bare.push(await twinPage.evaluate((sent) => window.offlineMeasures.timeBareRequests(sent), requests));
  }
  reportRatio('deliver 2,000 operations of 4 projects', delivered, bare, 2);
}

/**
 * Opens the page as a separate device. Each name is another origin, so the browser shares no storage between them.
 */
async function openDevice(
  name: string,
  { address }: StartedServer,
  projects: readonly string[],
): Promise<Page> {
  const page = await context.newPage();
  await page.goto(`${address.replace('localhost', `${name}.localhost`)}/bench/offline/index.html`);
  const input = ['crew1', demoPassword, projects] as const;
  await page.evaluate((given) => window.offlineMeasures.start(...given), input);
  return page;
}

async function openFullDevice(): Promise<Page> {
  const page = await openDevice('full', await openServer(), ['Dorfring']);
  await page.evaluate(() => window.offlineMeasures.fill(4350));
  await page.evaluate((bytes) => window.offlineMeasures.fillWithPhotos(150, bytes), MIB);
  return page;
}

/**
 * Opens a device with queued operations, and a page for a second server in the same state, to which the same
 * requests are sent without the offline layer.
 */
async function openSite(name: string) {
  const [server, twin] = await Promise.all([openServer(), openServer()]);
  const page = await openDevice(name, server, ['Auenviertel', 'Dorfring', 'Feldstraße', 'Gartenstadt']);
  await page.evaluate(() => window.offlineMeasures.fill(2000));
  const twinPage = await openDevice(`twin-${name}`, twin, []);
  for (const { testControls } of [server, twin]) {
    testControls.injectFault({ path: '', times: 10_000, what: { type: 'DELAY', milliseconds: answerDelay } });
  }
  return { page, twinPage };
}

async function openServer(): Promise<StartedServer> {
  const server = await startServer({ dist });
  servers.push(server);
  return server;
}

function describeRequest(request: Request): SentRequest {
  const { pathname, search } = new URL(request.url());
  return { method: request.method(), path: pathname + search, body: request.postData() };
}
