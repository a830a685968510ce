import { execFileSync } from 'node:child_process';
import { mkdtempSync, readdirSync, readFileSync, renameSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { test as base, expect, type Page } from '@playwright/test';
import { type StartedServer, startServer } from '../server/startServer.ts';

/** Deploys a new build of the client instead of the last one. Returns the name of its cache. */
type Release = (apiOrigin: string) => string;

interface Site extends Pick<StartedServer, 'address' | 'http'> {
  /** The folder with the built client. */
  readonly dist: string;
  readonly release: Release;
}

const test = base.extend<{ site: Site }>({
  // biome-ignore lint/correctness/noEmptyPattern: Playwright reads from the pattern which fixtures are needed.
  site: async ({}, use) => {
    const dist = mkdtempSync(join(tmpdir(), 'site-'));
    const server = await startServer({ dist });
    await use({
      address: server.address,
      http: server.http,
      dist,
      release: (apiOrigin) => {
        execFileSync('npx', ['vite', 'build', '--logLevel', 'warn', '--emptyOutDir', '--outDir', dist], {
          env: { ...process.env, API_ORIGIN: apiOrigin },
        });
        return `nrv-shell-${JSON.parse(readFileSync(join(dist, 'offline-shell-manifest.json'), 'utf8')).version}`;
      },
    });
    await server.close();
    rmSync(dist, { recursive: true });
  },
});
test.use({ serviceWorkers: 'allow' });

// One test at a time, since simultaneous builds of the same project interfere with each other.
test.describe.configure({ mode: 'default' });

test('a release starts without a network, and is replaced by the next one when its last page is closed', {
  tag: '@app',
}, async ({ context, site }) => {
  test.setTimeout(120_000);
  const firstCache = site.release('');
  // Many hosts of static files redirect this address.
  await context.route('**/index.html', (route) => route.fulfill({ status: 301, headers: { Location: '/' } }));
  // The first installation must fail instead of storing this page.
  const loginPage = { contentType: 'text/html', body: 'Log in' };
  await context.route('**/index.html', (route) => route.fulfill(loginPage), { times: 1 });
  const page = await context.newPage();
  await openInstalled(page, site.address);
  expect(await cacheNames(page)).toEqual([firstCache]);
  await loadPastWorker(page);
  await page.waitForFunction(() => navigator.serviceWorker.controller !== null, undefined, {
    timeout: 10_000,
  });
  await startOffline(page);

  const firstModules = await shellPaths(page);
  // With the full address of the same server, the build differs but works the same.
  const secondCache = site.release(site.address);
  expect(secondCache).not.toBe(firstCache);
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect.poll(() => isReleaseWaiting(page)).toBe(true);
  for (const path of firstModules) expect(await canLoad(page, path)).toBe(true);

  await page.close();
  const later = await context.newPage();
  await openInstalled(later, site.address);
  await expect.poll(() => cacheNames(later)).toEqual([secondCache]);
  await startOffline(later);
});

test('a failed installation is repeated, and then only downloads what is missing', { tag: '@app' }, async ({
  context,
  site,
}) => {
  test.setTimeout(120_000);
  site.release('');
  const assets = join(site.dist, 'assets');
  const name = readdirSync(assets).find((file) => /^TopologyUI-.*\.js$/.test(file)) ?? '';
  renameSync(join(assets, name), join(site.dist, name));
  const requested: string[] = [];
  site.http.on('request', ({ url = '' }) => requested.push(url));
  const page = await context.newPage();
  await page.goto(`${site.address}/home`);
  await expect.poll(() => requested).toContain(`/assets/${name}`);

  renameSync(join(site.dist, name), join(assets, name));
  await page.waitForFunction(() => navigator.serviceWorker.controller !== null);
  const repeated = requested.filter(
    (url, index) => url.startsWith('/assets/') && requested.indexOf(url) < index,
  );
  expect(repeated).toEqual([`/assets/${name}`]);
  await startOffline(page);
});

test('the application starts although a gateway returns errors or no answer', { tag: '@app' }, async ({
  context,
  site,
}) => {
  test.setTimeout(120_000);
  site.release('');
  const page = await context.newPage();
  await openInstalled(page, site.address);

  await context.route('**/projects', (route) => route.fulfill({ status: 502, body: 'Bad gateway' }));
  await page.goto(`${site.address}/projects`);
  await expect(page.getByTestId('login-input')).toBeVisible();

  await context.route('**/tasks', () => undefined);
  const began = Date.now();
  await page.goto(`${site.address}/tasks`);
  await expect(page.getByTestId('login-input')).toBeVisible();
  expect(Date.now() - began).toBeLessThan(8000);
});

/** Loads the page without the service worker, as if it had been opened just before the worker was ready. */
async function loadPastWorker(page: Page): Promise<void> {
  const browser = await page.context().newCDPSession(page);
  await browser.send('Network.enable');
  await browser.send('Network.setBypassServiceWorker', { bypass: true });
  await page.reload({ waitUntil: 'commit' });
  await browser.send('Network.setBypassServiceWorker', { bypass: false });
  await browser.detach();
}

async function openInstalled(page: Page, address: string) {
  await page.goto(`${address}/home`);
  await expect(page.getByTestId('login-input')).toBeVisible();
  await page.waitForFunction(() => navigator.serviceWorker.controller !== null);
}

async function startOffline(page: Page) {
  await page.context().setOffline(true);
  await page.goto(new URL('/projects/P/kvz/K', page.url()).href);
  await expect(page.getByText('kein gültiger lokaler Zugang')).toBeVisible();
  await page.context().setOffline(false);
  await expect(page.getByTestId('login-input')).toBeVisible();
}

function isReleaseWaiting(page: Page) {
  return page.evaluate(async () => Boolean((await navigator.serviceWorker.getRegistration())?.waiting));
}

function cacheNames(page: Page) {
  return page.evaluate(async () => (await caches.keys()).filter((name) => name.startsWith('nrv-shell-')));
}

function shellPaths(page: Page) {
  return page.evaluate(async () => {
    const [name = ''] = await caches.keys();
    const requests = await (await caches.open(name)).keys();
    return requests.map(({ url }) => url).filter((url) => url.includes('/assets/'));
  });
}

function canLoad(page: Page, path: string) {
  return page.evaluate(async (url) => (await fetch(url)).ok, path);
}
