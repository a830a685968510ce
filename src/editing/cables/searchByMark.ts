import { type KnownCable, readCableName } from '../../core/display/cableTwins.ts';
import { containsText } from '../../core/display/containsText.ts';
import { isMarkOf } from '../../core/display/formatCableMark.ts';

/**
 * What the server is asked for whoever searches a cable by its mark, of which only this side knows: the cable's name, else
 * its line. A text that stands in a name is searched as it is, as is a number where manholes are searched, too.
 */
export function searchByMark(search: string, cables: readonly KnownCable[], hasManholes = false): string {
  const marked = cables.find(({ id }) => isMarkOf(search, id));
  if (!marked || (hasManholes && /^\d+$/.test(search.trim()))) return search;
  const isName = cables.some((cable) => containsText([readCableName(cable)], search.trim()));
  return isName ? search : marked.cableDesignation || marked.lineIdentifier || marked.label || search;
}
