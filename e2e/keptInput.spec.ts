import type { Page } from '@playwright/test';
import { demoPassword } from '../server/demo/demoPassword.ts';
import { fillAddress } from './screens.ts';
import { expect, type Site, test } from './screenTest.ts';
import { resetFor } from './writes/resetFor.ts';
import { writesByRoom } from './writes/writesByRoom.ts';

/** Somebody else in the same role. */
const colleagues = { office: 'office2', crew1: 'crew3' } as const;

test.use({ trace: 'off', isForWriting: true });

for (const [room, writes] of Object.entries(writesByRoom)) {
  for (const [number, write] of writes.entries()) {
    if (!write.expectKept) continue;
    test(`what is typed for ${write.name} outlasts the session`, { tag: `@${room}` }, async ({ site }) => {
      const word = `${room.slice(0, 2)}${number}k`;
      const page = await site.enter(write.login);
      const address = fillAddress(write, site.server.store.records);
      await resetFor(write, site.server, page);
      (await site.open(write, 'WALK')).leave();
      await write.open?.(page);
      await write.prepare?.(page, word);

      await loseSession(site, page, write.login);
      await signInAgain(page, write.login);
      await expect(page).toHaveURL(new RegExp(`${address.replaceAll(/[.?+]/g, '\\$&')}$`));
      await write.open?.(page);
      await write.expectKept?.(page, word);

      await loseSession(site, page, write.login);
      const colleague = colleagues[write.login];
      await signInAgain(page, colleague);
      (await site.open(write, 'WALK')).leave();
      await write.open?.(page);
      const isFound = write.expectKept?.(page, word).then(
        () => true,
        () => false,
      );
      expect(await Promise.race([isFound, page.waitForTimeout(1000)])).not.toBe(true);
      await site.forget(write.login);
    });
  }
}

/** As after an idle night: the next check finds nobody signed in. */
async function loseSession({ server }: Site, page: Page, login: string) {
  server.switches.endSession(login);
  await page.evaluate(() => dispatchEvent(new Event('online')));
  await expect(page.getByTestId('login-submit')).toBeVisible();
}

async function signInAgain(page: Page, login: string) {
  await page.getByTestId('login-input').fill(login);
  await page.getByTestId('password-input').fill(demoPassword);
  await page.getByTestId('login-submit').click();
  await expect(page.getByTestId('login-submit')).toHaveCount(0);
}
