import { chromium, type Locator, type Page } from 'playwright';
import { buildWithPage } from '../dev/buildWithPage.ts';
import { findChromium } from '../scripts/findChromium.mjs';
import { demoPassword } from '../server/demo/demoPassword.ts';
import { startServer } from '../server/startServer.ts';
import { report } from './report.ts';

// From a tap on a checklist item until the new value is painted: without a network, beside a full package and a long
// queue, on a phone that is six times slower than this machine.
const samples = 60;
const slowdown = 6;

const { folder: dist, remove } = await buildWithPage('bench/tick/index.html');
const server = await startServer({ dist });
const browser = await chromium.launch({ executablePath: findChromium() });
const context = await browser.newContext({
  baseURL: server.address,
  viewport: { width: 390, height: 844 },
  hasTouch: true,
  isMobile: true,
  locale: 'de-DE',
});
await context.request.post('/api/auth/login', { data: { login: 'crew1', password: demoPassword } });
const page = await context.newPage();
await page.goto('/home');
await page.getByText(/^Offline (teilweise )?vorbereitet/).waitFor();
await page.waitForFunction(() => navigator.serviceWorker.controller !== null);

await page.goto('/bench/tick/index.html');
await page.waitForFunction(() => 'fillQueue' in window);
const { projectId, objects, queued } = await page.evaluate(() => window.fillQueue('Auenviertel', 1000));
await context.setOffline(true);
await page.goto(`/projects/${projectId}/kvz`);
await page.getByRole('link', { name: 'KVz 20' }).tap();
await page.getByRole('link', { name: 'Checkliste' }).tap();
const box = page.getByRole('checkbox').first();
await box.waitFor();

const session = await context.newCDPSession(page);
await session.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
await timeTicks(page);
// A finger doesn't ask the page first where its targets are.
const { x, y } = await centreOf(box);
const times: number[] = [];
for (let sample = 0; sample < samples; sample += 1) {
  await page.touchscreen.tap(x, y);
  times.push(await page.evaluate(() => window.nextTick()));
  // Nobody in gloves ticks faster than that.
  await page.waitForTimeout(500);
}
const sorted = times.slice(5).sort((a, b) => a - b);
const at = (share: number) => sorted[Math.floor(share * sorted.length)] ?? Number.NaN;
if (process.env.DETAILS) {
  console.log(`  half of them within ${at(0.5).toFixed(0)} ms, the slowest ${at(0.999).toFixed(0)} ms`);
}
report(`tick to paint in ms, ${objects} objects, ${queued} queued, 6 × slower`, at(0.95), 100);

await browser.close();
await server.close();
remove();

declare global {
  interface Window {
    nextTick: () => Promise<number>;
  }
}

async function centreOf(target: Locator) {
  const box = await target.boundingBox();
  if (!box) throw new Error('There is nothing to tap');
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}

/** Has the page take the time from each tap to the frame that shows its value. */
async function timeTicks(page: Page): Promise<void> {
  // What the compiler wraps around named functions, and the page doesn't have.
  await page.evaluate('globalThis.__name = (named) => named');
  await page.evaluate(() => {
    let tell: (milliseconds: number) => void = () => {};
    let shown = new Promise<number>(() => {});
    window.nextTick = () => shown;
    document.addEventListener('pointerdown', ({ target }) => {
      const box = target instanceof Element && target.closest('li')?.querySelector('input');
      if (!box) return;
      const wanted = !box.checked;
      shown = new Promise((resolve) => {
        tell = resolve;
      });
      // The finger has left the glass.
      document.addEventListener('click', ({ timeStamp }) => waitForFrame(timeStamp), {
        capture: true,
        once: true,
      });

      function waitForFrame(start: number) {
        requestAnimationFrame(() => {
          if (box && box.checked !== wanted) waitForFrame(start);
          else setTimeout(() => tell(performance.now() - start));
        });
      }
    });
  });
}
