import { writeSentence } from '../../records/writeSentence.ts';
import type { IssueLanguage } from '../writeIssue.ts';

/** Writes a line for each of the first items, and then how many follow: a cable can have thousands of tubes. */
export function writeShortly<Item>(
  items: readonly Item[],
  most: number,
  write: (item: Item) => string,
  language: IssueLanguage,
): string[] {
  const lines = items.slice(0, most).map(write);
  const count = items.length - lines.length;
  return count > 0
    ? [...lines, writeSentence(language, { code: 'FURTHER_LINES', values: { count } })]
    : lines;
}
