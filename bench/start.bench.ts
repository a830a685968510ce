import { type Browser, type BrowserContext, chromium, type Page } from 'playwright';
import { findChromium } from '../scripts/findChromium.mjs';
import { demoPassword } from '../server/demo/demoPassword.ts';
import { type StartedServer, startServer } from '../server/startServer.ts';
import { buildPages } from './buildPages.ts';
import { reportRatio } from './report.ts';

// Time from the navigation until the first tile of the home screen can be clicked, as a ratio to a page that loads
// the same libraries and translations and shows one line.
const samples = 15;

const pages = await buildPages();
const browser = await chromium.launch({ executablePath: findChromium() });
const application = await startServer({ dist: pages.application });
const reference = await startServer({ dist: pages.reference });

await compare('start, signed in, nothing on the device', startAfresh);
await compare('start without a network', prepareOfflineStart);

await browser.close();
await Promise.all([application.close(), reference.close()]);
pages.remove();

type Start = () => Promise<number>;

async function compare(
  name: string,
  prepare: (browser: Browser, server: StartedServer) => Promise<Start>,
): Promise<void> {
  const startApplication = await prepare(browser, application);
  const startReference = await prepare(browser, reference);
  const ours: number[] = [];
  const least: number[] = [];
  await startApplication();
  await startReference();
  for (let sample = 0; sample < samples; sample += 1) {
    ours.push(await startApplication());
    least.push(await startReference());
  }
  // The limit is above the goal: online the application takes some 100 ms longer than the reference (scripts 55,
  // first render 25, layout 15, session and device 15), offline some 35 ms (vault 13, render 12). The benchmark's
  // own script takes 15 ms on both pages.
  reportRatio(name, ours, least, 1.9, 1.5);
}

async function startAfresh(browser: Browser, server: StartedServer): Promise<Start> {
  return async () => {
    const context = await openSignedIn(browser, server);
    const time = await timeUntilTile(await context.newPage());
    await context.close();
    return time;
  };
}

async function prepareOfflineStart(browser: Browser, server: StartedServer): Promise<Start> {
  const context = await openSignedIn(browser, server);
  const page = await context.newPage();
  await timeUntilTile(page);
  await page.waitForFunction(() => navigator.serviceWorker.controller !== null);
  // Wait until the device has created its vault and downloaded the projects.
  await page.waitForTimeout(3000);
  await context.setOffline(true);
  await page.goto('about:blank');
  return async () => {
    const time = await timeUntilTile(page);
    // Leaving the page, with all that it still does, must not count towards the next start.
    await page.goto('about:blank');
    return time;
  };
}

async function openSignedIn(browser: Browser, server: StartedServer): Promise<BrowserContext> {
  const context = await browser.newContext({
    baseURL: server.address,
    viewport: { width: 390, height: 844 },
    locale: 'de-DE',
  });
  await context.request.post('/api/auth/login', { data: { login: 'crew1', password: demoPassword } });
  return context;
}

async function timeUntilTile(page: Page): Promise<number> {
  await page.goto('/home', { waitUntil: 'commit' });
  const time = page.waitForFunction(() => {
    const tile = document.querySelector('.nrv-menu-tile');
    if (!tile) return false;
    const { x, y, width, height } = tile.getBoundingClientRect();
    const isOnTop = tile.contains(document.elementFromPoint(x + width / 2, y + height / 2));
    return isOnTop && performance.now();
  });
  const reached = await time.catch(async () => {
    throw new Error(`No tile at ${page.url()}, but: ${await page.innerText('body')}`);
  });
  return Number(await reached.jsonValue());
}
