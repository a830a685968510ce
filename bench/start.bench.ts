import { type Browser, type BrowserContext, chromium, type Page } from 'playwright';
import { findChromium } from '../scripts/findChromium.mjs';
import { demoPassword } from '../server/demo/demoPassword.ts';
import { type StartedServer, startServer } from '../server/startServer.ts';
import { buildPages } from './buildPages.ts';
import { reportRatio } from './report.ts';

// From navigation until the first tile of the home screen can be pressed, as a ratio to a page that loads the same
// libraries and catalogues and draws one line.
//
// With nothing on the device some 100 ms lie between the two: our scripts arrive 30 later and take 25 to run, session and
// device answer after 15, the screen is drawn for the first time in 25 and laid out in 15.
// Without a network some 35: the vault opens in 13, the screen is drawn in 12. The measure's own script takes 15 of each page.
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
  // Until the device has opened its vault and the projects are on it.
  await page.waitForTimeout(3000);
  await context.setOffline(true);
  await page.goto('about:blank');
  return async () => {
    const time = await timeUntilTile(page);
    // What the page still does, and to leave it, is no part of the next start.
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
