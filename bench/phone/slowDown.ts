import type { CDPSession, Page } from 'playwright';

const sessions = new WeakMap<Page, Promise<CDPSession>>();

/** The page's one line to the browser's own tools: what it has set holds until it is closed. */
export function devToolsOf(page: Page): Promise<CDPSession> {
  const session = sessions.get(page) ?? page.context().newCDPSession(page);
  sessions.set(page, session);
  return session;
}

/** Makes a page as slow as on a phone that has a sixth of this machine's speed, or as quick as it was. */
export async function slowDown(page: Page, isSlow = true): Promise<void> {
  const session = await devToolsOf(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: isSlow ? 6 : 1 });
}
