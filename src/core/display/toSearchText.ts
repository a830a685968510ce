import { toPlainText } from '../contracts/toPlainText.ts';

/**
 * Normalizes a text for searches and comparisons: texts that look alike become equal, in upper and lower case. Many
 * programs, for example, replace the hyphen in "HK-3" by a dash or minus sign.
 */
export function toSearchText(text: string): string {
  return toPlainText(text)
    .replace(/ ?\n\s*/g, ' ')
    .replace(/[\u2012-\u2015\u2212]/g, '-')
    .toLocaleLowerCase();
}
