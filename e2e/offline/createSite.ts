import type { Browser, Page } from '@playwright/test';
import type { StartedServer } from '../../server/startServer.ts';
import { type Crew, createCrew } from './createCrew.ts';
import { startScheduler } from './tabSteps.ts';

/** One browser with several tabs, whose users take turns. */
export interface Site {
  readonly crew: Crew;
  readonly logins: readonly string[];
  readonly tabs: Set<Page>;
  /** Who is at work. */
  login: string;
}

export async function createSite(
  browser: Browser,
  server: StartedServer,
  logins: readonly [string, ...string[]],
): Promise<Site> {
  const context = await browser.newContext({ baseURL: server.address });
  // Held requests would go on by themselves as soon as no route is left.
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

/** Opens the vault of whoever is at work in every tab where it is closed. */
export async function openVaults({ tabs }: Site): Promise<void> {
  for (const tab of tabs) await tab.evaluate(() => window.device.layer.openDeviceVault());
}
