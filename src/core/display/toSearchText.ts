import { toPlainText } from '../contracts/toPlainText.ts';

/**
 * What is compared of texts, such as what a search asks for and what it looks through: how they read, in any case. Many
 * programs make a dash or a minus of the hyphen in "HK-3".
 */
export function toSearchText(text: string): string {
  return toPlainText(text)
    .replace(/ ?\n\s*/g, ' ')
    .replace(/[\u2012-\u2015\u2212]/g, '-')
    .toLocaleLowerCase();
}
