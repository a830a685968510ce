import type { Locator } from 'playwright';
import { openPlainPage } from './openPlainPage.ts';
import { slowDown } from './slowDown.ts';
import { timeTap } from './timeTap.ts';

const samples = 40;
const warmUp = 4;

/**
 * Taps checkboxes or toggle buttons in turn on a slow phone, and after each tap the button of an empty page.
 * Returns the milliseconds of both, from each tap to the frame that shows the new value.
 */
export async function compareTaps(
  boxes: readonly Locator[],
): Promise<readonly [measured: readonly number[], plain: readonly number[]]> {
  const { button, close } = await openPlainPage();
  const times: (readonly [number, number])[] = [];
  for (let sample = -warmUp; sample < samples; sample += 1) {
    const box = boxes.at(sample % boxes.length);
    if (!box) throw new Error('There is nothing to tap');
    if (sample === -warmUp) await slowDown(box.page());
    const pair = [await timeTap(box), await timeTap(button)] as const;
    if (sample >= 0) times.push(pair);
  }
  await close();
  return [times.map(([time]) => time), times.map(([, time]) => time)];
}
