import { toSearchText } from './toSearchText.ts';

/** Whether a list entry matches what was typed into its search field. */
export function containsText(parts: readonly (string | null | undefined)[], search: string): boolean {
  // A blank that was typed or pasted with a name also stands for the end of it.
  const haystack = ` ${parts.filter(Boolean).join(' ')} `;
  return toSearchText(haystack).includes(toSearchText(search));
}
