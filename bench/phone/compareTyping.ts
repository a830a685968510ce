import type { Locator } from 'playwright';
import { openPlainPage } from './openPlainPage.ts';
import { slowDown } from './slowDown.ts';
import { timePaint } from './timePaint.ts';

const pauseBetweenKeys = 120;

/**
 * Types each word into a search field on a slow phone, then into the search field of an empty page. Returns the
 * milliseconds of both, from each key press to the frame that shows the letter.
 */
export async function compareTyping(
  search: Locator,
  words: readonly string[],
): Promise<readonly [measured: readonly number[], plain: readonly number[]]> {
  const { search: plainSearch, close } = await openPlainPage();
  await slowDown(search.page());
  const measured: number[] = [];
  const plain: number[] = [];
  for (const word of words) {
    measured.push(...(await timeWord(search, word)));
    plain.push(...(await timeWord(plainSearch, word)));
  }
  await close();
  return [measured, plain];
}

async function timeWord(search: Locator, word: string): Promise<number[]> {
  const page = search.page();
  await search.fill('');
  await search.focus();
  const times: number[] = [];
  for (const letter of word) {
    times.push(await timePaint(page, 'keydown', search, () => page.keyboard.press(letter)));
    await page.waitForTimeout(pauseBetweenKeys);
  }
  return times;
}
