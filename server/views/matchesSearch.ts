import { containsText } from '../../src/core/display/containsText.ts';

/** Whether a row with these texts matches the `search` parameter. Every row matches if it is missing. */
export function matchesSearch(query: URLSearchParams, ...texts: readonly (string | null)[]): boolean {
  return containsText(texts, query.get('search')?.trim() ?? '');
}
