import { test as base, expect, type Locator, type Page } from '@playwright/test';
import { demoPassword } from '../server/demo/demoPassword.ts';
import { type StartedServer, startServer } from '../server/startServer.ts';
import { watchRequests } from './letPass.ts';

export { expect };

/**
 * Base of most end-to-end tests. Each test has a separate server, which serves the built client and a new demo
 * company. `server.testControls` injects failures, `server.store` contains what has arrived.
 */
export const test = base.extend<{ server: StartedServer }, { humanTaps: undefined }>({
  /**
   * Waits before each tap, as users do to read what has appeared. The application ignores a quick second tap on
   * something that has just taken the place of the tapped element.
   */
  humanTaps: [
    async ({ browser }, use) => {
      const page = await browser.newPage();
      const locators: Locator = Object.getPrototypeOf(page.locator('html'));
      const { tap } = locators;
      locators.tap = async function (this: Locator, options) {
        await this.page().waitForTimeout(500);
        await tap.call(this, options);
      };
      await page.close();
      await use(undefined);
    },
    { scope: 'worker', auto: true },
  ],
  server: async ({ browser }, use) => {
    const server = await startSite();
    await use(server);
    // Devices that the test has opened itself would otherwise keep sending requests during later tests.
    for (const context of browser.contexts()) {
      if (context.pages().some((page) => page.url().startsWith(server.address))) await context.close();
    }
    await server.close();
  },
  /**
   * Fails each test in which a page violates the server's Content Security Policy, or needs a function that the oldest
   * supported browsers lack.
   */
  context: async ({ context }, use) => {
    watchRequests(context);
    await context.addInitScript(removeNewFunctions);
    const violations: string[] = [];
    context.on('console', (message) => {
      // When the browser blocks generated code, its message lacks the beginning.
      if (/Content Security Policy|-src' was not explicitly set/.test(message.text())) {
        violations.push(message.text());
      }
    });
    await use(context);
    expect(violations).toEqual([]);
  },
  baseURL: async ({ server }, use) => use(server.address),
});

/** Runs in the page. Removes what Safari 16.4, Chrome 111 or Firefox 121 lack (see the README). */
function removeNewFunctions(): void {
  const newFunctions: readonly (readonly [object, ...string[]])[] = [
    [globalThis, 'Iterator'],
    [
      Object.getPrototypeOf(Object.getPrototypeOf([].values())),
      'every',
      'filter',
      'find',
      'map',
      'some',
      'toArray',
    ],
    [AbortSignal, 'any'],
    [ArrayBuffer.prototype, 'transfer'],
    [Map, 'groupBy'],
    [Object, 'groupBy'],
    [Promise, 'try', 'withResolvers'],
    [Response, 'json'],
    [Set.prototype, 'difference', 'intersection', 'isDisjointFrom', 'isSubsetOf', 'isSupersetOf', 'union'],
    [URL, 'canParse', 'parse'],
    [URLSearchParams.prototype, 'size'],
  ];
  for (const [owner, ...names] of newFunctions) for (const name of names) Reflect.deleteProperty(owner, name);
}

/**
 * Starts a server without the projects that only make lists long: each device that signs in would download them.
 */
export async function startSite(dist = process.env.DIST ?? 'dist'): Promise<StartedServer> {
  const server = await startServer({ forTests: true, dist });
  const { projects } = server.store.records;
  for (const { id, name, locality } of projects.values()) {
    if (name === 'Dorfring' || locality === 'Neudorf') projects.delete(id);
  }
  return server;
}

/** Signs in with the form, as a user does, and waits for the home screen. */
export async function signIn(page: Page, login: string, password = demoPassword): Promise<void> {
  await page.goto('/login');
  await page.getByTestId('login-input').fill(login);
  await page.getByTestId('password-input').fill(password);
  await page.getByTestId('login-submit').click();
  await page.waitForURL('**/home');
}

/** Waits until the device is prepared for offline use, then takes its network away. */
export async function goOffline(page: Page): Promise<void> {
  await expect(page.getByText(/^Offline (teilweise )?vorbereitet/)).toBeVisible({ timeout: 30_000 });
  await page.waitForFunction(() => navigator.serviceWorker.controller !== null);
  await page.context().setOffline(true);
}

/** Selects the first option in a list that contains the word. */
export async function choose(place: Page | Locator, label: string, word: string): Promise<void> {
  const select = place.getByRole('combobox', { name: label, exact: true });
  const option = select.getByRole('option').filter({ hasText: word }).first();
  await select.selectOption(await option.getAttribute('value'));
}
