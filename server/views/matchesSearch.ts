import { containsText } from '../../src/core/display/containsText.ts';

/** Whether a row whose texts these are has what the address searches for. Everything has it without a search. */
export function matchesSearch(query: URLSearchParams, ...texts: readonly (string | null)[]): boolean {
  return containsText(texts, query.get('search')?.trim() ?? '');
}
