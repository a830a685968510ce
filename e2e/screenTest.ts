import type { Browser, Page } from '@playwright/test';
import type { StartedServer } from '../server/startServer.ts';
import { expect, test as road, signIn, startSite } from './fixtures.ts';
import { installFakeClock, type OpenScreen, openScreen, type Way } from './openScreen.ts';
import { fillAddress, type Screen } from './screens.ts';

export { expect };

/** One server, and a prepared device for each user, for all screens that a worker opens one after the other. */
export interface Site {
  readonly server: StartedServer;
  /** The page of a device on which this user is at work. */
  readonly enter: (login: string) => Promise<Page>;
  readonly open: (screen: Pick<Screen, 'login' | 'address'>, way: Way) => Promise<OpenScreen>;
  /** Opens a screen and waits until it is whole. */
  readonly openWhole: (screen: Screen, way: Way) => Promise<OpenScreen>;
  /** The user's next screen is opened on a new device. */
  readonly forget: (login: string) => Promise<void>;
}

interface WorkerFixtures {
  readonly site: Site;
  /** Roads that change what others look at have a site, and so a worker, of their own. */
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
      // A plan is drawn some time after its last byte has come.
      expect(await page.locator('main [aria-busy=true]').count()).toBe(0);
    }).toPass({ timeout: 30_000 });
    // What the device itself knows comes in its own time.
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
