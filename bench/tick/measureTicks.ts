import type { CDPSession, Locator, Page } from 'playwright';
import { limitOf } from '../report.ts';

const samples = 60;
const slowdown = 6;
/** How long a quick finger rests on the glass. */
const CONTACT_MS = 70;

declare global {
  interface Window {
    nextTick: () => Promise<number>;
  }
}

/**
 * Taps these boxes, or buttons that stay pressed, in turn, on a phone that is six times slower than this machine, and takes
 * the time from each tap to the frame that shows its value. Gives the milliseconds that a share of them stays within.
 */
export async function measureTicks(
  page: Page,
  boxes: readonly Locator[],
): Promise<(share: number) => number> {
  const session = await page.context().newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
  await timeTicks(page);
  const times: number[] = [];
  for (let sample = 0; sample < samples; sample += 1) {
    const box = boxes[sample % boxes.length];
    if (!box) throw new Error('There is nothing to tap');
    await box.and(page.locator(':enabled:not([aria-disabled="true"])')).waitFor();
    const centre = await bringIntoReach(box);
    // Nobody in gloves ticks faster than that.
    await page.waitForTimeout(500);
    await tap(session, centre);
    times.push(await page.evaluate(() => window.nextTick()));
  }
  const at = (share: number) => limitOf(times.slice(5), share);
  if (process.env.DETAILS) {
    console.log(`  half of them within ${at(0.5).toFixed(0)} ms, the slowest ${at(0.999).toFixed(0)} ms`);
  }
  return at;
}

async function tap(session: CDPSession, point: { readonly x: number; readonly y: number }) {
  await session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [point] });
  await new Promise((resolve) => setTimeout(resolve, CONTACT_MS));
  await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}

async function bringIntoReach(target: Locator) {
  await target.evaluate((element) => element.scrollIntoView({ block: 'center', inline: 'center' }));
  const box = await target.boundingBox();
  if (!box) throw new Error('There is nothing to tap');
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}

async function timeTicks(page: Page): Promise<void> {
  // What the compiler wraps around named functions, and the page doesn't have.
  await page.evaluate('globalThis.__name = (named) => named');
  await page.evaluate(() => {
    let tell: (milliseconds: number) => void = () => {};
    let shown = new Promise<number>(() => {});
    window.nextTick = () => shown;
    document.addEventListener('pointerdown', ({ target }) => {
      if (!(target instanceof Element)) return;
      const box = target.closest('label')?.querySelector('input');
      const button = target.closest('[aria-pressed]');
      const isOn = () => box?.checked ?? button?.getAttribute('aria-pressed') === 'true';
      const wasOn = isOn();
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
          if (isOn() === wasOn) waitForFrame(start);
          else setTimeout(() => tell(performance.now() - start));
        });
      }
    });
  });
}
