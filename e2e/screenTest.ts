import type { Browser, Page } from '@playwright/test';
import type { StartedServer } from '../server/startServer.ts';
import { expect, test as road, signIn, startSite } from './fixtures.ts';
import { installFakeClock, type OpenScreen, openScreen, type Way } from './openScreen.ts';
import { fillAddress, type Screen } from './screens.ts';

export { expect };

/** One server for all screens that a worker opens in turn, with a prepared device for each user. */
export interface Site {
  readonly server: StartedServer;
  /** Returns the page of the device on which this user is signed in. */
  readonly enter: (login: string) => Promise<Page>;
  readonly open: (screen: Pick<Screen, 'login' | 'address'>, way: Way) => Promise<OpenScreen>;
  /** Opens a screen and waits until it has loaded completely. */
  readonly openWhole: (screen: Screen, way: Way) => Promise<OpenScreen>;
  /** Closes the user's device, so that the next screen is opened on a new one. */
  readonly forget: (login: string) => Promise<void>;
}

interface WorkerFixtures {
  readonly site: Site;
  /**
   * Whether the tests change data. They then have a separate server and worker, so that other tests aren't
   * affected.
   */
  readonly isForWriting: boolean;
}

export const test = road.extend<object, WorkerFixtures>({
  isForWriting: [false, { scope: 'worker', option: true }],
  site: [({ browser }, use) => provideSite(browser, use), { scope: 'worker' }],
});

async function provideSite(browser: Browser, use: (site: Site) => Promise<void>): Promise<void> {
  const server = await startSite();
  const pages = new Map<string, Page>();

  async function enter(login: string): Promise<Page> {
    const known = pages.get(login);
    if (known) return known;
    const context = await browser.newContext({
      ...{ baseURL: server.address, locale: 'de-DE', viewport: { width: 390, height: 844 } },
      serviceWorkers: 'block',
    });
    const page = await context.newPage();
    await signIn(page, login);
    await expect(page.getByText(/^Offline (teilweise )?vorbereitet/)).toBeVisible({ timeout: 30_000 });
    await installFakeClock(page);
    pages.set(login, page);
    return page;
  }

  async function open(screen: Pick<Screen, 'login' | 'address'>, way: Way): Promise<OpenScreen> {
    return openScreen(await enter(screen.login), fillAddress(screen, server.store.records), way);
  }

  async function openWhole(screen: Screen, way: Way): Promise<OpenScreen> {
    const opened = await open(screen, way);
    const page = await enter(screen.login);
    await expect(async () => {
      await opened.letPass(1000);
      expect(await opened.read()).toContain(screen.word);
      // A PDF plan is drawn some time after its file has arrived.
      expect(await page.locator('main [aria-busy=true]').count()).toBe(0);
    }).toPass({ timeout: 30_000 });
    // Data from the device may arrive later.
    await expect(async () => {
      const text = await opened.read();
      await opened.letPass(1000);
      expect(await opened.read()).toBe(text);
    }).toPass({ timeout: 30_000 });
    return opened;
  }

  async function forget(login: string): Promise<void> {
    await pages.get(login)?.context().close();
    pages.delete(login);
  }

  await use({ server, enter, open, openWhole, forget });
  for (const login of pages.keys()) await forget(login);
  await server.close();
}
