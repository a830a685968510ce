import type { Locator } from 'vitest/browser';

/** Types without resting between two letters, however busy the machine is. For tests. */
export async function typeFast(field: Locator, text: string): Promise<void> {
  await field.click();
  for (const letter of text) document.execCommand('insertText', false, letter);
}
