import { chromium, type Page } from 'playwright';
import { findChromium } from '../scripts/findChromium.mjs';
import { ensureBuild } from '../scripts/prepare.mjs';
import { demoPassword } from '../server/demo/demoPassword.ts';
import { startServer } from '../server/startServer.ts';
import { report } from './report.ts';

// How much the visible content of each main screen jumps while it loads, as the sum of the browser's layout shift
// scores.
ensureBuild();
const server = await startServer({ dist: 'dist' });
const browser = await chromium.launch({ executablePath: findChromium() });
const [project] = server.store.records.projects.keys();
const paths = ['/home', '/projects', '/tasks', '/more', '/browse/kvz', '/admin', `/projects/${project}`];

for (const viewport of [
  { width: 390, height: 844 },
  { width: 1440, height: 900 },
]) {
  for (const path of paths) {
    const context = await browser.newContext({ baseURL: server.address, viewport, locale: 'de-DE' });
    await context.request.post('/api/auth/login', { data: { login: 'office', password: demoPassword } });
    const shift = await measureShift(await context.newPage(), path);
    report(`layout shift, ${path.replace(/\/de0.*/, '/…')} at ${viewport.width} px`, shift, 0.05);
    await context.close();
  }
}
await browser.close();
await server.close();

async function measureShift(page: Page, path: string): Promise<number> {
  await page.goto(path);
  await page.waitForTimeout(2500);
  return page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        new PerformanceObserver((list) => {
          resolve(
            list.getEntries().reduce((sum, entry) => sum + ('value' in entry ? Number(entry.value) : 0), 0),
          );
        }).observe({ type: 'layout-shift', buffered: true });
        setTimeout(resolve, 300, 0);
      }),
  );
}
