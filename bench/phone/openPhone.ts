import { chromium } from 'playwright';
import { findChromium } from '../../scripts/findChromium.mjs';
import { demoPassword } from '../../server/demo/demoPassword.ts';

/** Opens a browser as a phone. With a server's address, a user is signed in there, a crew by default. */
export async function openPhone(baseURL?: string, login = 'crew1') {
  const browser = await chromium.launch({ executablePath: findChromium() });
  const context = await browser.newContext({
    baseURL,
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    locale: 'de-DE',
  });
  // The TypeScript loader wraps named functions in `__name`, which doesn't exist in the page.
  await context.addInitScript('globalThis.__name = (named) => named');
  if (baseURL) await context.request.post('/api/auth/login', { data: { login, password: demoPassword } });
  return { browser, context, page: await context.newPage() };
}
