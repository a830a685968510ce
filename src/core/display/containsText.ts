import { toOneLine } from '../contracts/toOneLine.ts';

/** Whether a list entry matches what was typed into its search field. */
export function containsText(parts: readonly (string | null | undefined)[], search: string): boolean {
  const haystack = toOneLine(parts.map((part) => part ?? '').join(' '));
  return haystack.toLocaleLowerCase().includes(search.toLocaleLowerCase());
}
