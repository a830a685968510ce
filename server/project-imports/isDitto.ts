import { toSearchText } from '../../src/core/display/toSearchText.ts';

const quotes = "[\"“”„″〃]|''";
const words = [
  'di?t?to\\.?|do\\.|idem|wie vor',
  '(?:s\\.|w\\.|siehe|wie) ?(?:o\\.|oben)',
  'то же(?: самое)?|(?:см\\.|смотри|как) ?выше',
];
const ditto = new RegExp(`^(?:${quotes}|- ?(?:${quotes}|//) ?-|${words.join('|')})$`);

/** Whether a cell only says that its value is that of another cell, mostly the one above. */
export function isDitto(text: string): boolean {
  return text.length <= 12 && ditto.test(toSearchText(text).trim());
}
