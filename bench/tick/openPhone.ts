import { chromium } from 'playwright';
import { findChromium } from '../../scripts/findChromium.mjs';
import { demoPassword } from '../../server/demo/demoPassword.ts';

/** A crew's phone, signed in at the server with this address. */
export async function openPhone(baseURL: string) {
  const browser = await chromium.launch({ executablePath: findChromium() });
  const context = await browser.newContext({
    baseURL,
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    locale: 'de-DE',
  });
  await context.request.post('/api/auth/login', { data: { login: 'crew1', password: demoPassword } });
  return { browser, context, page: await context.newPage() };
}
