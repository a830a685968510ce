/*
 * Measures how smoothly a page follows a finger: touch events go in through the DevTools session,
 * while the page itself notes the time of its frames.
 */
import type { Locator } from 'playwright';
import { devToolsOf } from '../phone/slowDown.ts';

const fingerEvery = 16;
const steps = 40;

declare global {
  interface Window {
    frameTimes: number[];
  }
}

/** Drags a finger across the middle of an element. Returns the average milliseconds between two frames. */
export async function timeFrames(
  target: Locator,
  [stepX, stepY]: readonly [number, number],
): Promise<number> {
  const page = target.page();
  const box = await target.boundingBox();
  if (!box) throw new Error('There is nothing to drag');
  // Centres the path on the element: at a width of 390, 40 steps of 2 lead from x 155 to 235, and
  // steps of -2 from 235 to 155.
  const start = { x: box.x + (box.width - steps * stepX) / 2, y: box.y + (box.height - steps * stepY) / 2 };
  const session = await devToolsOf(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', step = 0) =>
    session.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: type === 'touchEnd' ? [] : [{ x: start.x + step * stepX, y: start.y + step * stepY }],
    });

  await touch('touchStart');
  await page.evaluate(() => {
    const times: number[] = [];
    window.frameTimes = times;
    requestAnimationFrame(function note(time) {
      times.push(time);
      // The loop ends once another array has taken the place of this one, which happens below when
      // the times are collected.
      if (window.frameTimes === times) requestAnimationFrame(note);
    });
  });
  for (let step = 1; step <= steps; step += 1) {
    await touch('touchMove', step);
    await page.waitForTimeout(fingerEvery);
  }
  const times = await page.evaluate(() => {
    const noted = window.frameTimes;
    window.frameTimes = [];
    return noted;
  });
  await touch('touchEnd');
  // 43 times have 42 gaps, so 672 ms from first to last give 16. Fewer than two times give NaN.
  return ((times.at(-1) ?? Number.NaN) - (times[0] ?? Number.NaN)) / (times.length - 1);
}
