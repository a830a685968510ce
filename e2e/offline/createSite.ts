import type { Browser, Page } from '@playwright/test';
import type { StartedServer } from '../../server/startServer.ts';
import { type Crew, createCrew } from './createCrew.ts';
import { startScheduler } from './tabSteps.ts';

/** A device: one browser with several tabs, whose users take turns. */
export interface Site {
  readonly crew: Crew;
  readonly logins: readonly string[];
  readonly tabs: Set<Page>;
  /** The user who is signed in. */
  login: string;
}

export async function createSite(
  browser: Browser,
  server: StartedServer,
  logins: readonly [string, ...string[]],
): Promise<Site> {
  const context = await browser.newContext({ baseURL: server.address });
  // Without any route left, Playwright would stop intercepting, so that requests that a test holds back would
  // continue.
  await context.route('**/never-asked-for', (route) => route.abort());
  const crew = createCrew(server, context);
  const site: Site = { crew, logins, tabs: new Set(), login: logins[0] };
  const tab = await crew.startWork(logins[0]);
  site.tabs.add(tab);
  await startScheduler(tab);
  await addTab(site);
  return site;
}

export async function addTab(site: Site): Promise<void> {
  const tab = await site.crew.openTab();
  site.tabs.add(tab);
  await startScheduler(tab);
  await openVaults(site);
}

/** Opens the current user's vault in each tab where it is closed. */
export async function openVaults({ tabs }: Site): Promise<void> {
  for (const tab of tabs) await tab.evaluate(() => window.device.layer.openDeviceVault());
}
