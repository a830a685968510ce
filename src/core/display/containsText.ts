import { toSearchText } from './toSearchText.ts';

/** Whether a list entry matches the text in the search field. */
export function containsText(parts: readonly (string | null | undefined)[], search: string): boolean {
  // Surrounded by spaces, so that a space typed after a name also matches at the end of the entry.
  const haystack = ` ${parts.filter(Boolean).join(' ')} `;
  return toSearchText(haystack).includes(toSearchText(search));
}
