import { toPlainText } from '../contracts/toPlainText.ts';

/** What a search compares, both of what is asked and of what is looked through: a text as it reads, in any case. */
export function toSearchText(text: string): string {
  return toPlainText(text)
    .replace(/ ?\n\s*/g, ' ')
    .toLocaleLowerCase();
}
