import { chromium, type Page } from 'playwright';
import { buildWithPage } from '../dev/buildWithPage.ts';
import { findChromium } from '../scripts/findChromium.mjs';
import { addTestPlan } from '../server/demo/addTestPlan.ts';
import { demoPassword } from '../server/demo/demoPassword.ts';
import type { PdfPage } from '../server/documents/writePdf.ts';
import { startServer } from '../server/startServer.ts';
import { reportRatio } from './report.ts';

// Time from the click on a document's viewer tab until its page is drawn in full width, as a ratio to the bare PDF
// renderer, which opens the same file and draws it once in that size.
const samples = 9;
const lines = 100_000;

const { folder: dist, remove } = await buildWithPage('bench/viewer/index.html');
const server = await startServer({ dist });
const path = addTestPlan(server.store, [drawSheet()]);
const browser = await chromium.launch({ executablePath: findChromium() });
const context = await browser.newContext({
  baseURL: server.address,
  viewport: { width: 1440, height: 900 },
  locale: 'de-DE',
});
await context.request.post('/api/auth/login', { data: { login: 'office', password: demoPassword } });
const page = await context.newPage();
// The TypeScript loader wraps named functions in `__name`, which doesn't exist in the page.
await page.addInitScript('globalThis.__name = (named) => named');

const viewer: number[] = [];
const renderer: number[] = [];
for (let sample = 0; sample <= samples; sample += 1) {
  const { time, width } = await timeViewer(page);
  await page.goto('/bench/viewer/index.html');
  await page.waitForFunction(() => 'drawBare' in window);
  const bare = await page.evaluate(([url, size]) => window.drawBare(url, size), [
    `/api${path}/file`,
    width,
  ] as const);
  // The first sample only fills the browser's caches.
  if (sample === 0) continue;
  viewer.push(time);
  renderer.push(bare);
}
await browser.close();
await server.close();
remove();

reportRatio(`open a plan of ${lines} lines in the viewer`, viewer, renderer, 1.2);

async function timeViewer(page: Page) {
  await page.goto(`${path}?tab=versions`);
  await page.evaluate(() => localStorage.clear());
  const tab = page.getByRole('tab', { name: 'PDF ansehen' });
  await tab.waitFor();
  await page.waitForTimeout(2000); // Work at the start of a page must not count.
  await page.evaluate(() => {
    window.pageDrawn = new Promise((resolve) => {
      document.addEventListener(
        'click',
        ({ timeStamp }) => {
          requestAnimationFrame(function look() {
            const isDrawn = document.querySelector('.pdf-viewer[aria-busy="false"]') !== null;
            if (isDrawn) resolve(performance.now() - timeStamp);
            else requestAnimationFrame(look);
          });
        },
        { capture: true, once: true },
      );
    });
  });
  await tab.click();
  const time = await page.evaluate(() => window.pageDrawn);
  const width = await page.evaluate(() => document.querySelector('canvas')?.width ?? 0);
  return { time, width };
}

/** An A0 sheet covered with lines. */
function drawSheet(): PdfPage {
  const strokes = Array.from({ length: lines }, (_, index) => {
    const [x, y] = [(index * 37) % 3300, (index * 91) % 2300];
    return [x, y, x + (index % 60), y + (index % 45)];
  });
  return { width: 3370, height: 2384, lines: [], strokes };
}

declare global {
  interface Window {
    pageDrawn: Promise<number>;
  }
}
