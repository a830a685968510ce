import type { CDPSession, Page } from 'playwright';

const sessions = new WeakMap<Page, Promise<CDPSession>>();

/**
 * Returns the page's only DevTools session. Its settings, such as the CPU's speed, last as long as the session is
 * open.
 */
export function devToolsOf(page: Page): Promise<CDPSession> {
  const session = sessions.get(page) ?? page.context().newCDPSession(page);
  sessions.set(page, session);
  return session;
}

/** Slows the page's CPU down six times, as on a phone, or restores its speed. */
export async function slowDown(page: Page, isSlow = true): Promise<void> {
  const session = await devToolsOf(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: isSlow ? 6 : 1 });
}
