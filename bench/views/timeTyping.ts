import type { Page } from 'playwright';
import { timePaint } from './timePaint.ts';

const pauseBetweenKeys = 120;

/** Types words into the search of a page. Gives the milliseconds from each key until its letter is painted. */
export async function timeTyping(page: Page, words: readonly string[]): Promise<number[]> {
  const search = page.getByRole('searchbox');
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
