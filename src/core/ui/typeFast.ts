import type { Locator } from 'vitest/browser';

/** For tests: types without pauses between the letters, however busy the machine is. */
export async function typeFast(field: Locator, text: string): Promise<void> {
  await field.click();
  for (const letter of text) document.execCommand('insertText', false, letter);
}
