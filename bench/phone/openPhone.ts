import { chromium } from 'playwright';
import { findChromium } from '../../scripts/findChromium.mjs';
import { demoPassword } from '../../server/demo/demoPassword.ts';

/** Somebody's phone, a crew's unless told, signed in at the server with this address; without one it is nobody's. */
export async function openPhone(baseURL?: string, login = 'crew1') {
  const browser = await chromium.launch({ executablePath: findChromium() });
  const context = await browser.newContext({
    baseURL,
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    locale: 'de-DE',
  });
  // What the compiler wraps around named functions, and the page doesn't have.
  await context.addInitScript('globalThis.__name = (named) => named');
  if (baseURL) await context.request.post('/api/auth/login', { data: { login, password: demoPassword } });
  return { browser, context, page: await context.newPage() };
}
