import type { Locator } from 'playwright';
import { timePaint } from './timePaint.ts';

const pauseBetweenKeys = 120;

/** Types words into a search, the only one of its page. Gives the milliseconds from each key until its letter is painted. */
export async function timeTyping(search: Locator, words: readonly string[]): Promise<number[]> {
  const page = search.page();
  const times: number[] = [];
  for (const word of words) {
    await search.fill('');
    await search.focus();
    for (const letter of word) {
      times.push(await timePaint(page, 'keydown', 'input[type=search]', () => page.keyboard.press(letter)));
      await page.waitForTimeout(pauseBetweenKeys);
    }
  }
  if (process.env.DETAILS) console.log(`  ${times.map(Math.round).join(' ')}`);
  return times;
}
