import { colleagues, loseSession, signInAgain } from './changeUser.ts';
import { fillAddress } from './screens.ts';
import { expect, test } from './screenTest.ts';
import { resetFor } from './writes/resetFor.ts';
import { writesByModule } from './writes/writesByModule.ts';

test.use({ trace: 'off', isForWriting: true });

for (const [module, writes] of Object.entries(writesByModule)) {
  for (const [number, write] of writes.entries()) {
    if (!write.expectKept) continue;
    test(`unsaved input survives the end of the session, but only for its user: ${write.name}`, {
      tag: `@${module}`,
    }, async ({ site }) => {
      const word = `${module.slice(0, 2)}${number}k`;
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
