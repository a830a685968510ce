import { chromium } from 'playwright';
import { findChromium } from '../../scripts/findChromium.mjs';
import { demoPassword } from '../../server/demo/demoPassword.ts';

/** Somebody's phone, a crew's unless told, signed in at the server with this address. */
export async function openPhone(baseURL: string, login = 'crew1') {
  const browser = await chromium.launch({ executablePath: findChromium() });
  const context = await browser.newContext({
    baseURL,
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    locale: 'de-DE',
  });
  await context.request.post('/api/auth/login', { data: { login, password: demoPassword } });
  return { browser, context, page: await context.newPage() };
}
