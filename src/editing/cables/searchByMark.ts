import { type KnownCable, readCableName } from '../../core/display/cableTwins.ts';
import { containsText } from '../../core/display/containsText.ts';
import { isMarkOf } from '../../core/display/formatCableMark.ts';

/**
 * Returns the search text to send. The server doesn't know the marks of cables, so a mark is replaced by the
 * cable's name or line identifier. A text that occurs in a cable's name stays as it is, and so does a number if
 * manholes are searched, too.
 */
export function searchByMark(search: string, cables: readonly KnownCable[], hasManholes = false): string {
  const marked = cables.find(({ id }) => isMarkOf(search, id));
  if (!marked || (hasManholes && /^\d+$/.test(search.trim()))) return search;
  const isName = cables.some((cable) => containsText([readCableName(cable)], search.trim()));
  return isName ? search : marked.cableDesignation || marked.lineIdentifier || marked.label || search;
}
