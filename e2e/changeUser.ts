import type { Page } from '@playwright/test';
import { demoPassword } from '../server/demo/demoPassword.ts';
import { expect } from './fixtures.ts';
import type { Site } from './screenTest.ts';

/** For each user, another one with the same role. */
export const colleagues = { office: 'office2', crew1: 'crew3' } as const;

/**
 * Ends the user's session on the server, as a night without activity does, and waits until the page has noticed.
 */
export async function loseSession({ server }: Pick<Site, 'server'>, page: Page, login: string) {
  server.testControls.endSession(login);
  await expect(async () => {
    // The event starts no session check while another one is pending, whose answer may be older than the end of the
    // session.
    await page.evaluate(() => dispatchEvent(new Event('online')));
    await expect(page.getByTestId('login-submit')).toBeVisible({ timeout: 3000 });
  }).toPass();
}

export async function signInAgain(page: Page, login: string) {
  await page.getByTestId('login-input').fill(login);
  await page.getByTestId('password-input').fill(demoPassword);
  await page.getByTestId('login-submit').click();
  await expect(page.getByTestId('login-submit')).toHaveCount(0);
}
