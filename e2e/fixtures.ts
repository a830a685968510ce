import { test as base, expect, type Locator, type Page } from '@playwright/test';
import { demoPassword } from '../server/demo/demoPassword.ts';
import { type StartedServer, startServer } from '../server/startServer.ts';

export { expect };

/**
 * A road through the whole application: each test has a server of its own with a fresh demo company, which serves the
 * built client. `server.testControls` disturbs it, `server.store` shows what has arrived.
 */
export const test = base.extend<{ server: StartedServer }>({
  server: async ({ browser }, use) => {
    const server = await startSite();
    await use(server);
    // Devices that a road has opened beside its own would go on asking, next to the roads that follow.
    for (const context of browser.contexts()) {
      if (context.pages().some((page) => page.url().startsWith(server.address))) await context.close();
    }
    await server.close();
  },
  /** Every road also watches that no page asks for more than the policy of its server allows. */
  context: async ({ context }, use) => {
    const violations: string[] = [];
    context.on('console', (message) => {
      // The browser leaves the beginning away where generated code is refused.
      if (/Content Security Policy|-src' was not explicitly set/.test(message.text())) {
        violations.push(message.text());
      }
    });
    await use(context);
    expect(violations).toEqual([]);
  },
  baseURL: async ({ server }, use) => use(server.address),
});

/** Without the projects that only make lists long: every device that signs in would prepare them for work. */
export async function startSite(dist = process.env.DIST ?? 'dist'): Promise<StartedServer> {
  const server = await startServer({ forTests: true, dist });
  const { projects } = server.store.records;
  for (const { id, name } of projects.values()) {
    if (/^(Dorfring|Ortsnetz)/.test(name)) projects.delete(id);
  }
  return server;
}

/** Signs in by the form, as a user does, and waits for the home screen. */
export async function signIn(page: Page, login: string, password = demoPassword): Promise<void> {
  await page.goto('/login');
  await page.getByTestId('login-input').fill(login);
  await page.getByTestId('password-input').fill(password);
  await page.getByTestId('login-submit').click();
  await page.waitForURL('**/home');
}

/** As soon as the application and all projects are on the device. */
export async function goOffline(page: Page): Promise<void> {
  await expect(page.getByText(/^Offline (teilweise )?vorbereitet/)).toBeVisible({ timeout: 30_000 });
  await page.waitForFunction(() => navigator.serviceWorker.controller !== null);
  await page.context().setOffline(true);
}

/** Takes the first option of a choice that has this word in it. */
export async function choose(place: Page | Locator, label: string, word: string): Promise<void> {
  const select = place.getByRole('combobox', { name: label, exact: true });
  const option = select.getByRole('option').filter({ hasText: word }).first();
  await select.selectOption(await option.getAttribute('value'));
}
