import type { Locator, Page } from 'playwright';
import { devToolsOf } from './slowDown.ts';
import { timePaint } from './timePaint.ts';

/** How long a finger touches the screen in a quick tap. */
const CONTACT_MS = 70;

/**
 * Taps an element. Returns the milliseconds until the frame that shows its new value, or the element given as
 * `shown`.
 */
export async function timeTap(target: Locator, shown: Locator | string = target): Promise<number> {
  const page = target.page();
  await target.and(page.locator(':not(:disabled, [aria-disabled="true"])')).waitFor();
  const centre = await bringIntoReach(target);
  // Users in gloves don't tap faster than this.
  await page.waitForTimeout(500);
  return timePaint(page, 'click', shown, () => tap(page, centre));
}

async function tap(page: Page, point: { readonly x: number; readonly y: number }) {
  const session = await devToolsOf(page);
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
